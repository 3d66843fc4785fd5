/*
 * Renders one channel group as a foldable section: a header with a menu and a fold button, and
 * below it the channels as sortable rows with checkboxes. Apart from the menu's popup it holds no
 * state. Folding, selection and order come from the parent, and each user action goes back to it
 * through a callback.
 */
import { arrayMove } from '@dnd-kit/sortable';
import { Checkbox } from '../../../kit/controls/checkbox.tsx';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import {
  ChevronRightIcon,
  HashIcon,
  HomeIcon,
  MegaphoneIcon,
  MoreIcon,
  SpeakerIcon,
} from '../../../kit/display/icons.ts';
import { Menu, MenuItem } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import type { GuildChannel } from '../../../service/guild/guild.ts';
import { SortableList, SortableRow } from '../sortable-list.tsx';
import type { ChannelGroup } from './channel-groups.ts';

/**
 * The home flag wins over the type. Otherwise the type is the index into the array: 1 gives the
 * speaker, while 3 is past the end, yields undefined and falls back to the hash.
 */
const iconOf = ({ is_home, type }: GuildChannel) =>
  is_home ? HomeIcon : ([HashIcon, SpeakerIcon, MegaphoneIcon][type] ?? HashIcon);

interface ChannelGroupSectionProps {
  group: ChannelGroup;
  collapsed: boolean;
  /**
   * The parent turns this off during a search: the group then holds only the matches, and dragging
   * would report an incomplete order.
   */
  sortable: boolean;
  /**
   * Spans all groups, so it may hold ids that are not in this one.
   */
  selection: ReadonlySet<string>;
  onToggleCollapsed: () => void;
  onToggleChannel: (id: string) => void;
  /**
   * Receives every id of the group in its new order, not just the moved one.
   */
  onReorder: (ids: string[]) => void;
  onEdit: () => void;
  onDelete: () => void;
}

/**
 * The menu button is disabled for the top-level group, which is no category and so can't be edited
 * or deleted as one.
 */
export function ChannelGroupSection({ group, collapsed, sortable, selection, ...on }: ChannelGroupSectionProps) {
  const menu = usePopup();
  // Must keep the order of the rows, as a move is given as two indexes into it: moving 0 to 2 in
  // a, b, c reports b, c, a.
  const ids = group.channels.map(({ id }) => id);
  return (
    <section aria-label={group.name} className="rounded-m bg-panel p-1.5">
      <header className="flex h-9 items-center gap-1 px-1">
        <IconButton
          label={`${group.name}的菜单`}
          tip={false}
          size="s"
          disabled={group.isTopLevel}
          onClick={menu.toggle}
        >
          <MoreIcon className="size-4" />
        </IconButton>
        <button
          type="button"
          aria-expanded={!collapsed}
          onClick={on.onToggleCollapsed}
          className="group flex h-full min-w-0 grow items-center gap-1.5 rounded-s px-1.5 text-note font-medium text-muted hover:text-text"
        >
          <ChevronRightIcon className="size-3.5 transition-transform group-aria-expanded:rotate-90" />
          <span className="truncate">{group.name}</span>
        </button>
        {menu.anchor && (
          <Menu anchor={menu.anchor} onClose={menu.close} align="start" width={168}>
            <MenuItem onSelect={on.onEdit}>编辑分组</MenuItem>
            <MenuItem danger onSelect={on.onDelete}>
              删除分组
            </MenuItem>
          </Menu>
        )}
      </header>
      {!collapsed && (
        <SortableList ids={ids} onMove={(from, to) => on.onReorder(arrayMove(ids, from, to))}>
          {group.channels.map((channel) => {
            // Capitalised because JSX would take a lowercase name for an HTML element.
            const Icon = iconOf(channel);
            return (
              <SortableRow key={channel.id} id={channel.id} fixed={!sortable}>
                <Checkbox
                  size="l"
                  label={channel.name}
                  checked={selection.has(channel.id)}
                  onChange={() => on.onToggleChannel(channel.id)}
                  className="ml-1"
                />
                <Icon className="size-4.5 text-muted" />
                <span className="truncate">{channel.name}</span>
              </SortableRow>
            );
          })}
        </SortableList>
      )}
    </section>
  );
}
