import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';

/** Stores a picture that becomes part of a message's text, and gives its address. */
export const uploadInlineImage = async (file: File): Promise<string> =>
  cdnUrl((await uploadStorageFile(file, 'chat')).objectKey);
