import { get } from '../operation.ts';

export const getApiBanners = get<unknown[]>()('/api/banners', { open: true });
