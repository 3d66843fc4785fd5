/*
 * Shows the profile's photos in a grid with a delete button on each and a tile for adding another,
 * and supplies the function that checks and uploads a file. The field itself uploads nothing: it
 * hands the chosen file to its parent, which calls `uploadCompanionPhoto` and adds the returned
 * key to `photos`.
 */
import { memo } from 'react';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { CloseIcon, PlusIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { cdnUrl } from '../../../service/pictures/cdn-url.ts';
import { uploadStorageFile } from '../../../service/pictures/upload.ts';
import { FileChooser } from '../../parts/file-chooser.tsx';

/**
 * The editor also cuts its list to this length. The tile's title has the number written out, so
 * change both together.
 */
export const MOST_PHOTOS = 6;
/**
 * Serves both the file chooser's `accept` and the check before the upload, which keeps the two in
 * agreement.
 */
const PHOTO_TYPES = ['image/jpeg', 'image/png', 'image/webp'];

/** Returns the object key. */
export async function uploadCompanionPhoto(file: File): Promise<string> {
  // `accept` is only a hint to the file dialog, so the type is checked again here. The limit is 10
  // × 1,048,576 = 10,485,760 bytes: a file of exactly that size passes, one byte more is refused.
  // A file whose type the browser can't tell has an empty type and is refused as well.
  if (!PHOTO_TYPES.includes(file.type) || file.size > 10 * 2 ** 20)
    throw new Error('请选择10MB以内的JPG、PNG或WebP图片');
  return (await uploadStorageFile(file, 'album')).objectKey;
}

interface CompanionPhotoUploadFieldProps {
  /** Object keys. */
  photos: readonly string[];
  disabled: boolean;
  onUpload: (file: File) => void;
  /**
   * Takes the position and not the key, because the same key may occur twice and only one of them
   * should go.
   */
  onRemove: (index: number) => void;
}

export const CompanionPhotoUploadField = memo(function CompanionPhotoUploadField({
  photos,
  disabled,
  onUpload,
  onRemove,
}: CompanionPhotoUploadFieldProps) {
  const full = photos.length >= MOST_PHOTOS;
  return (
    <div className="grid grid-cols-7 gap-3">
      {photos.map((key, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may be there twice.
        <div key={`${index}:${key}`} className="relative aspect-square overflow-hidden rounded-s bg-window">
          <Picture src={cdnUrl(key)} alt={`照片${index + 1}`} className="size-full object-cover" />
          <IconButton
            label={`删除照片${index + 1}`}
            tip={false}
            size="s"
            round
            ignoreDoubleClick
            disabled={disabled}
            onClick={() => onRemove(index)}
            className="absolute top-1.5 right-1.5 bg-black/65 text-white"
          >
            <CloseIcon />
          </IconButton>
        </div>
      ))}
      <FileChooser
        label="添加照片"
        title={full ? '最多上传6张照片' : undefined}
        accept={PHOTO_TYPES.join(',')}
        disabled={disabled || full}
        onChoose={onUpload}
        className="aspect-square flex-col gap-1 border border-dashed border-faint/50 text-note text-muted has-enabled:hover:bg-hover"
      >
        <PlusIcon />
        {full ? '已达上限' : '添加照片'}
      </FileChooser>
    </div>
  );
});
