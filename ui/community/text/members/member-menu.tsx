import { type Store, useStore } from '../../../kit/store.ts';
import { MemberContextMenu, type MemberContextMenuProps } from '../../../messaging/people/member-context-menu.tsx';
import { useVoice } from '../../../voice/react/use-voice.ts';

interface MemberMenuProps extends Omit<MemberContextMenuProps, 'open' | 'volume' | 'onVolumeChange'> {
  memberId: string;
  isSelf: boolean;
  /** The volumes stored in the panel, by member id. */
  volumes: Store<Record<string, number>>;
}

/** For a member in the viewer's call the slider controls the playback volume; for others the value is only stored. */
export function MemberMenu({ memberId, isSelf, volumes, ...menu }: MemberMenuProps) {
  const remembered = useStore(volumes)[memberId];
  const { heard, setUserVolume } = useVoice(({ participants, userVolumes, setUserVolume }) => ({
    heard: !isSelf && participants.some(({ id }) => id === memberId) ? (userVolumes.get(memberId) ?? 100) : undefined,
    setUserVolume,
  }));
  return (
    <MemberContextMenu
      {...menu}
      open
      onAddFriend={undefined}
      canEditNote={!isSelf}
      volume={heard ?? remembered}
      onVolumeChange={(volume) => {
        volumes.set((all) => ({ ...all, [memberId]: volume }));
        if (heard !== undefined) setUserVolume(memberId, volume);
      }}
    />
  );
}
