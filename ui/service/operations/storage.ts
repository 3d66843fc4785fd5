import { post } from '../operation.ts';

/** Where to put the bytes, and the key to keep in records. */
interface StoredObject {
  upload_url: string;
  object_key: string;
}
interface FileToStore {
  filename: string;
  file_type: string;
  content_type: string;
  size?: number;
}

export const postApiStoragePresign = post<Partial<StoredObject>, FileToStore>()('/api/storage/presign');
