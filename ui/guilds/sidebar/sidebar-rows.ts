/** Builds the rows of a guild's sidebar, and decides what a click on a channel does. */
import { ChannelKind } from '../../service/guild/guild.ts';
import { countVoiceParticipants } from '../../service/guild/voice-stage.ts';
import type { TeamRoom } from '../../service/room/team-room.ts';
import type { LiveMember } from '../../voice/live-members.ts';
import { isRoomChannel } from '../../voice/rtc/formats.ts';
import type { SidebarCategory, SidebarChannel } from '../channel-tree.ts';

export type SidebarRow = { key: string } & (
  | { kind: 'advertisement' }
  | { kind: 'home'; channel: SidebarChannel }
  | { kind: 'recruit' }
  | { kind: 'category'; category: SidebarCategory; folded: boolean }
  | { kind: 'channel'; channel: SidebarChannel }
  | { kind: 'voice'; channel: SidebarChannel; seats: Seats; folded?: boolean }
  | { kind: 'member'; channel: SidebarChannel; member: LiveMember }
  | { kind: 'awaited' }
  | { kind: 'rooms' }
  | { kind: 'room'; room: TeamRoom }
);

export interface Seats {
  count: number;
  max: number;
  full: boolean;
}

interface SidebarContent {
  topChannels: readonly SidebarChannel[];
  categories: readonly SidebarCategory[];
  activeChannelId?: string;
  isOfficial: boolean;
  hasAdvertisement: boolean;
  rooms: readonly TeamRoom[];
  /** The keys of the collapsed categories and voice channels. */
  folded: ReadonlySet<string>;
  /** The ids of the channels that are left out; the home never is. */
  hidden?: ReadonlySet<string>;
  members: ReadonlyMap<string, readonly LiveMember[] | undefined>;
  voice: { connected: boolean; channelId: string | null; remoteUsers: readonly unknown[] };
}

export const channelKey = ({ id }: SidebarChannel) => `channel ${id}`;
export const categoryKey = ({ id }: SidebarCategory) => `category ${id}`;

export function sidebarRows(content: SidebarContent): SidebarRow[] {
  const { topChannels, categories, isOfficial, rooms, folded } = content;
  const rows: SidebarRow[] = [];
  if (content.hasAdvertisement) rows.push({ key: 'advertisement', kind: 'advertisement' });
  const home = topChannels.find(({ isHome }) => isHome);
  if (home) rows.push({ key: 'home', kind: 'home', channel: home });
  if (isOfficial) rows.push({ key: 'recruit', kind: 'recruit' });

  if (!isRoomChannel(content.activeChannelId)) {
    rows.push(...topChannels.filter((channel) => channel !== home).flatMap((channel) => channelRows(channel, content)));
    for (const category of categories) {
      if (!category.name.trim()) continue;
      const key = categoryKey(category);
      rows.push({ key, kind: 'category', category, folded: folded.has(key) });
      if (!folded.has(key)) rows.push(...category.channels.flatMap((channel) => channelRows(channel, content)));
    }
  }

  if (isOfficial) {
    rows.push({ key: 'rooms', kind: 'rooms' });
    rows.push(...rooms.map((room): SidebarRow => ({ key: `room ${room.id}`, kind: 'room', room })));
  }
  return rows;
}

function channelRows(channel: SidebarChannel, { members, voice, folded, hidden }: SidebarContent): SidebarRow[] {
  if (hidden?.has(channel.id)) return [];
  const key = channelKey(channel);
  if (channel.type !== ChannelKind.voice) return [{ key, kind: 'channel', channel }];
  const present = members.get(channel.id);
  const seats = seatsOf(channel, present?.length, voice);
  const isFolded = folded.has(key);
  const head: SidebarRow = { key, kind: 'voice', channel, seats, folded: present?.length ? isFolded : undefined };
  if (isFolded) return [head];
  // Only the member count is known so far: placeholder rows avoid a layout shift when the members load.
  const awaited = members.has(channel.id) ? 0 : seats.count;
  return [
    head,
    ...Array.from({ length: awaited }, (_, place): SidebarRow => ({ key: `${key} #${place}`, kind: 'awaited' })),
    ...(present ?? []).map((member): SidebarRow => ({ key: `${key} ${member.id}`, kind: 'member', channel, member })),
  ];
}

/** A channel never counts as full if the user is in it or it has no limit. */
export function seatsOf(
  { id, onlineCount, maxUsers: max = 99 }: SidebarChannel,
  participantCount: number | undefined,
  { connected, channelId, remoteUsers }: SidebarContent['voice'],
): Seats {
  const count = countVoiceParticipants({
    onlineCount,
    participantCount,
    connected: connected && channelId === id,
    remoteUserCount: remoteUsers.length,
  });
  return { count, max, full: max > 0 && count >= max && channelId !== id };
}

interface Circumstances {
  active: boolean;
  full: boolean;
  /** The user is connected to this voice channel. */
  connected: boolean;
  /** The page has the channel's password. */
  remembered: boolean;
}

/** The action for a click on a channel. The first click only arms a voice channel, to avoid joining by accident. */
export function pressOf(
  { type, hasPassword, verified }: SidebarChannel,
  { active, full, connected, remembered }: Circumstances,
): 'nothing' | 'password' | 'arm' | 'open' {
  if (type !== ChannelKind.voice) return hasPassword && !verified && !active ? 'password' : 'open';
  if (full) return 'nothing';
  return hasPassword && !connected && !remembered ? 'password' : 'arm';
}

/** The number of rooms with a free seat, capped at the three that the recruit entry shows. */
export const openRoomCount = (rooms: readonly TeamRoom[]): number =>
  Math.min(rooms.filter(({ current_players = 0, max_players = 5 }) => current_players < max_players).length, 3);
