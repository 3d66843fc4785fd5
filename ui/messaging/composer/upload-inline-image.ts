import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';

/** Uploads an inline picture and returns its URL. */
export const uploadInlineImage = async (file: File): Promise<string> =>
  cdnUrl((await uploadStorageFile(file, 'chat')).objectKey);
