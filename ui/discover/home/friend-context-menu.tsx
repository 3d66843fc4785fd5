/*
 * Shows the menu for a friend at the pointer, with a submenu of channels to invite the friend to.
 * The caller owns the open state through the anchor, and the actions are passed on as optional
 * callbacks. The submenu keeps its own state: hovering or selecting its item opens it, and leaving
 * it starts a short delay before it closes.
 */
import { useRef, useState } from 'react';
import { ChatIcon, ChevronRightIcon, FlagIcon, InviteIcon, UserIcon } from '../../kit/display/icons.ts';
import { useTimeout } from '../../kit/hooks/use-timeout.ts';
import { Menu, MenuItem, MenuLine } from '../../kit/layers/menu.tsx';
import type { Anchor } from '../../kit/layers/place.ts';

interface InviteChannel {
  id: string;
  name: string;
}

interface FriendContextMenuProps {
  /** The pointer's position; undefined closes the menu. */
  anchor: Anchor | undefined;
  onClose: () => void;
  /**
   * The default applies only if this is left out. An empty array gives an empty submenu.
   */
  channels?: readonly InviteChannel[];
  onMessage?: () => void;
  onProfile?: () => void;
  onInvite?: (channelId: string) => void;
  onReport?: () => void;
}

const PLACEHOLDER_INVITE_CHANNELS = [
  { id: 'ch-1', name: '大厅' },
  { id: 'ch-2', name: '游戏开黑' },
  { id: 'ch-3', name: '闲聊吹水' },
];

/** The time that the pointer has to cross the gap to the submenu. */
const HIDE_DELAY = 150;

export function FriendContextMenu({
  anchor,
  onClose,
  channels = PLACEHOLDER_INVITE_CHANNELS,
  onMessage,
  onProfile,
  onInvite,
  onReport,
}: FriendContextMenuProps) {
  if (!anchor) return null;
  return (
    <Menu modal anchor={anchor} gap={0} slide={177} width={220} onClose={onClose}>
      <MenuItem icon={<ChatIcon />} onSelect={onMessage}>
        私信
      </MenuItem>
      <MenuItem icon={<UserIcon />} onSelect={onProfile}>
        用户资料
      </MenuItem>
      <InviteItem
        channels={channels}
        onChoose={(id) => {
          // The whole menu closes before the invitation is reported, so a callback that opens
          // another layer isn't undone by the closing.
          onClose();
          onInvite?.(id);
        }}
      />
      <MenuLine />
      <MenuItem icon={<FlagIcon />} danger onSelect={onReport}>
        举报
      </MenuItem>
    </Menu>
  );
}

function InviteItem({ channels, onChoose }: { channels: readonly InviteChannel[]; onChoose: (id: string) => void }) {
  const item = useRef<HTMLDivElement>(null);
  const [submenu, setSubmenu] = useState<{ anchor: Anchor; takesFocus: boolean }>();
  const [leaving, setLeaving] = useState(false);
  // The delay is set only while the pointer is away, so coming back in time keeps the submenu
  // open.
  useTimeout(() => setSubmenu(undefined), leaving ? HIDE_DELAY : undefined);

  const show = (takesFocus: boolean) => {
    const menu = item.current?.parentElement;
    if (!item.current || !menu) return;
    // Adds the item's offset to the menu's: a menu at 200 with the item at 80 gives y = 280, and
    // in a window 900 high the anchor is 620 high.
    const y = menu.offsetTop + item.current.offsetTop;
    // The anchor extends to the window's bottom, so that a submenu that doesn't fit is aligned to that edge.
    const anchor = { x: menu.offsetLeft, y, width: menu.offsetWidth, height: innerHeight - y };
    setLeaving(false);
    // An open submenu keeps its anchor and focus mode, so hovering again doesn't move it.
    setSubmenu((open) => open ?? { anchor, takesFocus });
  };

  // The submenu is a child of this element, so a pointer over it still counts as inside.
  return (
    <div ref={item} onPointerEnter={() => show(false)} onPointerLeave={() => setLeaving(true)}>
      <MenuItem
        icon={<InviteIcon />}
        end={<ChevronRightIcon className="size-4" />}
        keepOpen
        onSelect={() => show(true)}
      >
        邀请至频道
      </MenuItem>
      {submenu && (
        <Menu
          {...submenu}
          aria-label="邀请至频道"
          side="right"
          width={200}
          onClose={() => setSubmenu(undefined)}
          className="transition-[opacity,translate] starting:-translate-x-1 starting:scale-none"
        >
          {channels.map(({ id, name }) => (
            <MenuItem key={id} onSelect={() => onChoose(id)}>
              {name}
            </MenuItem>
          ))}
        </Menu>
      )}
    </div>
  );
}
