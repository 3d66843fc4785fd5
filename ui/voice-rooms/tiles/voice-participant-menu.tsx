import { Menu, MenuItem, MenuLine } from '../../kit/layers/menu.tsx';
import type { Anchor } from '../../kit/layers/place.ts';
import { VolumeItem } from '../../messaging/people/volume-item.tsx';
import { useVoice } from '../../voice/react/use-voice.ts';

interface VoiceParticipantMenuProps {
  anchor: Anchor;
  /** The height reserved for the menu above the window's bottom edge. */
  height: number;
  userId: string;
  isSelf: boolean;
  addFriendLabel: string;
  addFriendDisabled: boolean;
  onMessage: () => void;
  /** If omitted, the item is hidden; the same goes for `onKick`. */
  onAddFriend?: () => void;
  onProfile: () => void;
  onKick?: () => void;
  onReport: () => void;
  onClose: () => void;
}

/** The menu of actions on a participant in a voice channel or room. */
export function VoiceParticipantMenu({ anchor, height, userId, isSelf, ...menu }: VoiceParticipantMenuProps) {
  const volume = useVoice((voice) => voice.userVolumes.get(userId) ?? 100);
  const setUserVolume = useVoice((voice) => voice.setUserVolume);
  return (
    <Menu modal aria-label="成员菜单" anchor={anchor} gap={0} width={200} slide={height} onClose={menu.onClose}>
      {!isSelf && <MenuItem onSelect={menu.onMessage}>私信</MenuItem>}
      {menu.onAddFriend && (
        <MenuItem disabled={menu.addFriendDisabled} onSelect={menu.onAddFriend}>
          {menu.addFriendLabel}
        </MenuItem>
      )}
      <MenuItem onSelect={menu.onProfile}>查看资料</MenuItem>
      {!isSelf && (
        <>
          <MenuLine />
          <VolumeItem volume={volume} onChange={(next) => setUserVolume(userId, next)} />
        </>
      )}
      {menu.onKick && (
        <>
          <MenuLine />
          <MenuItem danger onSelect={menu.onKick}>
            踢出房间
          </MenuItem>
        </>
      )}
      <MenuLine />
      <MenuItem danger onSelect={menu.onReport}>
        举报
      </MenuItem>
    </Menu>
  );
}
