import { get, post, queryKeyOf } from '../operation.ts';

export const getApiAcceleratorGames = get()('/api/accelerator/games');
export const postApiAcceleratorHeartbeat = post<unknown, unknown>()('/api/accelerator/heartbeat');
export const getApiAcceleratorRemain = get()('/api/accelerator/remain');
export const getApiAcceleratorRemainQueryKey = queryKeyOf(getApiAcceleratorRemain);
export const getApiAcceleratorServers = get()('/api/accelerator/servers');
export const postApiAcceleratorStart = post<unknown, unknown>()('/api/accelerator/start');
export const postApiAcceleratorStop = post<unknown, unknown>()('/api/accelerator/stop');
export const getApiAcceleratorToken = get()('/api/accelerator/token');
