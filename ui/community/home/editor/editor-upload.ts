/*
 * Uploads a file chosen for the article and hands the editor the markup that shows or links it.
 * The type and size checks come before the upload, so a file they reject is never sent. The markup
 * can only be built afterwards, since its address derives from the object key that the upload
 * returns.
 */
import { cdnUrl } from '../../../service/pictures/cdn-url.ts';
import { withoutSvg } from '../../../service/pictures/pick-image.ts';
import { uploadStorageFile } from '../../../service/pictures/upload.ts';
import { toast } from '../../../service/window/toast-store.ts';
import { withToast } from '../../../service/window/with-toast.ts';

export type UploadKind = 'image' | 'attachment';

/**
 * 20,971,520 bytes; a file of exactly this size still passes. The error message states the limit
 * as text, so change both together.
 */
const LARGEST = 20 * 1024 * 1024;

/** Built as an element, which escapes the file's name. */
function markupOf(kind: UploadKind, url: string, name: string): string {
  const element =
    kind === 'image'
      ? Object.assign(document.createElement('img'), { src: url, alt: name })
      : Object.assign(document.createElement('a'), { href: url, target: '_blank', rel: 'noreferrer', text: name });
  return element.outerHTML;
}

/** Uploads the file and returns whether that succeeded. `insert` returns false if the editor has been closed by then. */
export async function insertEditorUpload(
  chosen: File,
  kind: UploadKind,
  insert: (markup: string) => boolean,
): Promise<boolean> {
  const isImage = kind === 'image';
  // `withoutSvg` may leave nothing of an image, which ends here as a failure without an upload.
  const [file] = isImage ? await withoutSvg([chosen]) : [chosen];
  if (!file) return false;
  return withToast({ failed: isImage ? '图片上传失败' : '附件上传失败' }, async () => {
    if (isImage && !file.type.startsWith('image/')) throw new Error('请选择图片文件');
    if (file.size > LARGEST) throw new Error('上传文件不能超过 20MB');
    const { objectKey } = await uploadStorageFile(file, 'editor');
    const isInserted = insert(markupOf(kind, cdnUrl(objectKey), file.name));
    if (isInserted) toast('success', isImage ? '图片已插入' : '附件已插入');
  });
}
