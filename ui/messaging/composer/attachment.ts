// The chat SDK's size limits for pictures and files.
const MEGABYTE = 1024 * 1024;
const PICTURE_LIMIT = 20 * MEGABYTE;
const FILE_LIMIT = 100 * MEGABYTE;

/** Any other picture must be sent as a file. */
export const isSendablePicture = ({ name, size }: Pick<File, 'name' | 'size'>): boolean =>
  /\.(jpe?g|gif|png|bmp|webp)$/i.test(name) && size > 0 && size < PICTURE_LIMIT;

/** The reason why a file can't be sent, or undefined if it can. */
export function fileRefusal({ size }: Pick<File, 'size'>): string | undefined {
  if (size === 0) return '不能发送空文件';
  if (size > FILE_LIMIT) return '文件不能超过 100 MB';
}
