import { get } from '../operation.ts';

export const getApiBanners = get()('/api/banners', { open: true });
