import { answerOf } from '../client.ts';
import { fetchInTime } from '../fetch-in-time.ts';
import { postApiStoragePresign } from '../operations/storage.ts';
import { compressImageForUpload } from './image-compression.ts';

/** What a file is for; pictures are made as small as that allows. */
const STORAGE_FILE_TYPES = [
  'avatar',
  'banner',
  'guild',
  'chat',
  'sticker',
  'album',
  'feedback',
  'editor',
  'coach_voice',
  'bounty_evidence',
  'order_evidence',
] as const;
export type StorageFileType = (typeof STORAGE_FILE_TYPES)[number];

export interface UploadOptions {
  compressImage?: boolean;
  /** The file type by whose rules a picture is made small, when that isn't its own. */
  preset?: StorageFileType;
  /** In place of the file's own. */
  contentType?: string;
  /** Announces the file's size when asking for the address. */
  sendSize?: boolean;
  /** The message for a storage that refuses the file. */
  failureText?: (status: number) => string;
}

/** Half a minute, and the time that the file takes on a line of 20 kB a second. */
const uploadTime = ({ size }: File) => 30_000 + size / 20;

/** Puts a file into the service's storage. Records hold its `objectKey`, which `cdnUrl` turns into an address. */
export async function uploadStorageFile(
  file: File,
  fileType: StorageFileType,
  { compressImage = true, preset = fileType, sendSize, failureText, ...options }: UploadOptions = {},
): Promise<{ objectKey: string; uploadedFile: File }> {
  const uploadedFile = compressImage ? await compressImageForUpload(file, preset) : file;
  const contentType = options.contentType || uploadedFile.type || 'application/octet-stream';
  const answer = await answerOf(
    postApiStoragePresign({
      body: {
        filename: uploadedFile.name,
        file_type: fileType,
        content_type: contentType,
        ...(sendSize && { size: uploadedFile.size }),
      },
    }),
  );
  const { upload_url, object_key } = answer ?? {};
  if (!upload_url || !object_key) throw new Error('上传地址无效');
  const response = await fetchInTime(
    upload_url,
    {
      method: 'PUT',
      headers: { 'Content-Type': contentType },
      body: uploadedFile,
    },
    uploadTime(uploadedFile),
  );
  if (!response.ok) throw new Error(failureText?.(response.status) ?? `文件上传失败（HTTP ${response.status}）`);
  return { objectKey: object_key, uploadedFile };
}
