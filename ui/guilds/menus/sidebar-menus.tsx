/*
 * Shows the one menu described by `menu` and connects its items to the sidebar's state. Selections
 * either open a dialog through `dialogs`, change a store in `memory` or `mute`, or call back to
 * the parent for invitations and new channels. The stores are read here and passed down as plain
 * values, so a change made from an open menu comes back to it as new props.
 */
import type { Anchor } from '../../kit/layers/place.ts';
import { useStore } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';
import type { LiveMember } from '../../voice/live-members.ts';
import type { SidebarCategory, SidebarChannel } from '../channel-tree.ts';
import type { SidebarMemory } from '../sidebar/sidebar-memory.ts';
import type { SidebarRights } from '../sidebar/sidebar-rights.ts';
import { channelKey } from '../sidebar/sidebar-rows.ts';
import { CategoryMenu } from './category-menu.tsx';
import { ChannelMenu } from './channel-menu.tsx';
import type { ChannelMute } from './channel-mute.ts';
import { ServerMenu } from './server-menu.tsx';
import type { SidebarDialogs } from './use-sidebar-dialogs.ts';
import { VoiceMemberMenu } from './voice-member-menu.tsx';

/**
 * A single value of this type describes the open menu, so two can't be open at once. Each kind
 * carries the record that its items act on.
 */
export type OpenMenu =
  | { kind: 'server'; anchor: Element }
  | { kind: 'channel'; anchor: Anchor; channel: SidebarChannel }
  | { kind: 'category'; anchor: Anchor; category: SidebarCategory }
  | { kind: 'member'; anchor: Anchor; member: LiveMember; channel: SidebarChannel };

interface SidebarMenusProps {
  /**
   * Undefined while no menu is open.
   */
  menu?: OpenMenu;
  onClose: () => void;
  guildId: string;
  guildName?: string;
  rights: SidebarRights;
  memory: SidebarMemory;
  /**
   * Both the store of muted ids and the way to change it, so it is passed to `useStore` itself.
   */
  mute: ChannelMute;
  dialogs: SidebarDialogs;
  /**
   * Called without a channel from the server menu, and with one from a channel's menu.
   */
  onInvite: (channel?: SidebarChannel) => void;
  onCreateChannel: () => void;
}

/** The sidebar owns the menus because rows unmount when they scroll out of view or are hidden. */
export function SidebarMenus({
  menu,
  onClose,
  guildId,
  guildName,
  rights,
  memory,
  mute,
  dialogs,
  ...on
}: SidebarMenusProps) {
  // Holds values of `channelKey`, unlike the muted set, which holds plain channel ids.
  const folded = useStore(memory.folded);
  const hideMuted = useStore(memory.hideMuted);
  const muted = useStore(mute);
  // The first three menus are mounted just while open, since their dialogs live outside them in
  // `dialogs`. The member menu stays mounted with an undefined target instead, because it renders
  // its own dialogs, which would vanish along with it.
  return (
    <>
      {menu?.kind === 'server' && (
        <ServerMenu
          anchor={menu.anchor}
          onClose={onClose}
          rights={rights}
          hideMuted={hideMuted}
          actions={{
            // The wrapper keeps anything that the menu might pass on selection from arriving as
            // `channel`.
            invite: () => on.onInvite(),
            // The dialogs opened from this menu get no channel or category; for `category-form`,
            // that means creating one.
            settings: () => dialogs.open({ kind: 'settings' }),
            'create-category': () => dialogs.open({ kind: 'category-form' }),
            'create-channel': () => on.onCreateChannel(),
            notifications: () => dialogs.open({ kind: 'notifications' }),
            'edit-profile': () => dialogs.open({ kind: 'nickname' }),
            'hide-dnd': () => memory.hideMuted.set(!hideMuted),
            'leave-server': () => dialogs.open({ kind: 'leave' }),
          }}
        />
      )}
      {menu?.kind === 'channel' && (
        <ChannelMenu
          anchor={menu.anchor}
          onClose={onClose}
          channel={menu.channel}
          muted={muted.has(menu.channel.id)}
          folded={folded.has(channelKey(menu.channel))}
          canManage={rights.manageChannels}
          dialogs={dialogs}
          onToggleMuted={() => mute.toggle(menu.channel.id)}
          onToggleFolded={() => memory.folded.set(toggled(folded, channelKey(menu.channel)))}
          onInvite={() => on.onInvite(menu.channel)}
        />
      )}
      {menu?.kind === 'category' && (
        <CategoryMenu anchor={menu.anchor} onClose={onClose} category={menu.category} dialogs={dialogs} />
      )}
      <VoiceMemberMenu
        target={menu?.kind === 'member' ? menu : undefined}
        onClose={onClose}
        guildId={guildId}
        guildName={guildName}
        memory={memory.people}
      />
    </>
  );
}
