import type {
  AcceleratorGameEntry,
  AcceleratorRemain,
  AcceleratorServer,
  AcceleratorStartGrant,
} from '../accelerator.ts';
import { get, post, queryKeyOf } from '../operation.ts';

export const getApiAcceleratorGames = get<AcceleratorGameEntry[] | null>()('/api/accelerator/games');
export const postApiAcceleratorHeartbeat = post<unknown, { session_id: string }>()('/api/accelerator/heartbeat');
export const getApiAcceleratorRemain = get<AcceleratorRemain | null>()('/api/accelerator/remain');
export const getApiAcceleratorRemainQueryKey = queryKeyOf(getApiAcceleratorRemain);
export const getApiAcceleratorServers = get<Partial<AcceleratorServer>[] | null, { game_id: number }>()(
  '/api/accelerator/servers',
);
export const postApiAcceleratorStart = post<AcceleratorStartGrant | null, { server_id: number; game: string }>()(
  '/api/accelerator/start',
);
export const postApiAcceleratorStop = post<unknown, { session_id: string }>()('/api/accelerator/stop');
export const getApiAcceleratorToken = get<{ token?: string } | null>()('/api/accelerator/token');
