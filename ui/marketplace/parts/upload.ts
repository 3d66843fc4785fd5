import { toCompanionApiError } from '../../service/companion/companion.ts';
import { type StorageFileType, type UploadOptions, uploadStorageFile } from '../../service/pictures/upload.ts';

/** The marketplace's upload: it announces the size, fails like its other calls, and answers the object key. */
export async function uploadMarketplaceFile(
  file: File,
  type: StorageFileType,
  options: UploadOptions,
): Promise<string> {
  try {
    return (await uploadStorageFile(file, type, { sendSize: true, ...options })).objectKey;
  } catch (failure) {
    throw toCompanionApiError(failure, '操作失败');
  }
}

/** After this long a form stops waiting for its file. */
export const UPLOAD_TIME_OUT = 180_000;
