/*
 * Combines the shared member menu with the voice volume and the report dialog for someone in a
 * voice channel. `usePersonActions` supplies the menu's common props and the dialogs, and
 * `useVoice` supplies the volumes. The menu is drawn only while there is a target, whereas the
 * dialogs are rendered regardless, so they outlast the menu that opened them.
 */
import type { Anchor } from '../../kit/layers/place.ts';
import { MemberContextMenu } from '../../messaging/people/member-context-menu.tsx';
import type { PersonMemory } from '../../messaging/people/person-memory.ts';
import { usePersonActions } from '../../messaging/people/use-person-actions.tsx';
import type { LiveMember } from '../../voice/live-members.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import type { SidebarChannel } from '../channel-tree.ts';

interface VoiceMemberMenuProps {
  /** Undefined closes the menu; dialogs opened from it stay open. */
  target?: { anchor: Anchor; member: LiveMember; channel: SidebarChannel };
  onClose: () => void;
  guildId: string;
  guildName?: string;
  memory: PersonMemory;
}

/** The context menu of a voice channel member, with their profile and the report dialog. */
export function VoiceMemberMenu({ target, onClose, guildId, guildName, memory }: VoiceMemberMenuProps) {
  // Stays above any check of `target`, so its state is kept when the menu closes.
  const people = usePersonActions({ memory });
  const { userVolumes, setUserVolume } = useVoice(({ userVolumes, setUserVolume }) => ({ userVolumes, setUserVolume }));

  // Taking the target as a parameter gives the handlers a value that is known to be defined.
  const menuOf = ({ anchor, member: { id, uid, name, avatar }, channel }: NonNullable<typeof target>) => {
    // Builds the props that are spread into the menu, including `isSelf`, which hides the volume
    // control for the user's own entry.
    const about = people.about(
      { id, uid, name, avatar },
      { guildId, guildName, channelId: channel.id, channelName: channel.name },
    );
    // Sent along with a report to tell where the member was reported from.
    const context = {
      source: 'channel_sidebar_voice_member',
      guild_id: guildId,
      channel_id: channel.id,
      channel_name: channel.name,
    };
    // Volumes are looked up and set by `id`, not by `uid`; `volume` is undefined for a member
    // without an entry.
    return (
      <MemberContextMenu
        {...about}
        open
        onClose={onClose}
        anchorRect={anchor}
        showVolume={!about.isSelf}
        volume={userVolumes.get(id)}
        onVolumeChange={(next) => setUserVolume(id, next)}
        onReport={() => people.report({ id, name }, context)}
      />
    );
  };

  return (
    <>
      {target && menuOf(target)}
      {people.dialogs}
    </>
  );
}
