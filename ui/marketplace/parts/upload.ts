import { toCompanionApiError } from '../../service/companion/companion.ts';
import { type StorageFileType, type UploadOptions, uploadStorageFile } from '../../service/pictures/upload.ts';

/**
 * Uploads a marketplace file: declares its size, throws like the other marketplace calls, and returns the object key.
 */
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
