import { answerOf } from '../client.ts';
import { fetchInTime } from '../fetch-in-time.ts';
import { postApiStoragePresign } from '../operations/storage.ts';
import { compressImageForUpload } from './image-compression.ts';

/** A file's purpose, which decides how much a picture is compressed. */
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
  /** The file type whose compression preset is used, if different from the file's. */
  preset?: StorageFileType;
  /** Overrides the file's own content type. */
  contentType?: string;
  /** Sends the file's size when requesting the upload URL. */
  sendSize?: boolean;
  /** The error message for a refused upload. */
  failureText?: (status: number) => string;
}

/** The upload timeout: 30 s plus the transfer time at 20 kB/s. */
const uploadTime = ({ size }: File) => 30_000 + size / 20;

/** Uploads a file to the service's storage. Records hold its `objectKey`, which `cdnUrl` turns into a URL. */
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
