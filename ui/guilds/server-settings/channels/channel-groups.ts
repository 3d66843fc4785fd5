/*
 * Turns a guild's categories and channels into the groups shown in the settings, narrows them by a
 * search, and words the count of selected channels. The functions are pure and leave their input
 * unchanged.
 */
import { type ChannelCategory, ChannelKind, type GuildChannel } from '../../../service/guild/guild.ts';
import { NO_CATEGORY } from '../../channel-tree.ts';

/** A category, or the channels outside all of them. */
export interface ChannelGroup {
  id: string;
  name: string;
  description?: string;
  isTopLevel: boolean;
  channels: GuildChannel[];
}

/**
 * Channels of this type are left out of every group, so they can't be ticked, moved or deleted
 * here.
 */
const NEVER_SHOWN = 3;

export function channelGroups(categories: ChannelCategory[], channels: GuildChannel[]): ChannelGroup[] {
  const shown = (list: GuildChannel[]) => list.filter(({ type }) => type !== NEVER_SHOWN);
  // The home channel is copied to rename it, since the given objects belong to the caller.
  const top = shown(channels)
    .filter(({ category_id }) => !category_id)
    .map((channel) => (channel.is_home ? { ...channel, name: '社区主页' } : channel));
  // The top-level group appears only with channels in it, a named category also when empty.
  return [
    ...(top.length > 0 ? [{ id: NO_CATEGORY, name: '置顶频道（独立频道）', isTopLevel: true, channels: top }] : []),
    ...categories
      .filter(({ name }) => name.trim())
      .map(({ id, name, description, children }) => ({
        id,
        name,
        description,
        isTopLevel: false,
        channels: shown(children),
      })),
  ];
}

/**
 * Case-sensitive, and expects a trimmed text. Groups without a match disappear.
 */
export function searchGroups(groups: ChannelGroup[], search: string): ChannelGroup[] {
  if (!search) return groups;
  return groups
    .map((group) => ({ ...group, channels: group.channels.filter(({ name }) => name.includes(search)) }))
    .filter(({ channels }) => channels.length > 0);
}

/**
 * Other channel types are not counted, so the numbers may add up to less than the selection.
 */
export function selectionSummary(selected: GuildChannel[]): string {
  const count = (kind: number) => selected.filter(({ type }) => type === kind).length;
  return `全部选中：文字频道${count(ChannelKind.text)}个、语音频道${count(ChannelKind.voice)}个`;
}
