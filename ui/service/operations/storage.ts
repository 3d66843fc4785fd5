import { post } from '../operation.ts';

export const postApiStoragePresign = post<unknown, unknown>()('/api/storage/presign');
