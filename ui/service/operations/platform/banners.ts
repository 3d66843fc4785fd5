/*
 * Declares the GET operation for `/api/banners`, typed to answer with `Banner` records.
 */
import { get } from '../../operation.ts';
import type { Banner } from '../../promotions/banner.ts';

export const getApiBanners = get<Banner[]>()('/api/banners', { open: true });
