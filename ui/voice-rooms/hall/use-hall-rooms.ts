import { useQuery } from '@tanstack/react-query';
import { recordsOf } from '../../kit/record.ts';
import { getApiRoomsOptions } from '../../service/operations/rooms.ts';
import { filterDissolvingRooms } from '../../service/room/dissolving-rooms.ts';
import type { RoomFilter, TeamRoom } from '../../service/room/team-room.ts';

export interface HallRoomList {
  rooms: TeamRoom[];
  /** A list that has loaded once stays "loaded", even if later polls fail. */
  status: 'loading' | 'failed' | 'loaded';
  retry: () => Promise<unknown>;
}

/** The guild's rooms that have a free seat, polled also while the window is in the background. */
export function useHallRooms(guildId: string, filter: Pick<RoomFilter, 'game' | 'tags'>): HallRoomList {
  const { data, isFetched, refetch } = useQuery({
    ...getApiRoomsOptions({ query: { guild_id: guildId, exclude_full: true, ...filter } }),
    enabled: guildId !== '',
    refetchInterval: 5000,
    refetchIntervalInBackground: true,
  });
  return {
    rooms: filterDissolvingRooms(recordsOf(data?.data)),
    status: data ? 'loaded' : isFetched ? 'failed' : 'loading',
    retry: refetch,
  };
}
