/*
 * Shows the cover strip of a community home and, if onEditCover is given, the button to replace
 * it. A picked file passes the type and size checks, goes to the crop dialog, and comes back
 * through upload as the finished cover. Two files are held in state: the raw pick, which keeps the
 * dialog open, and the finished cover, which is previewed in the strip while it is being sent.
 * Once the upload settles, the strip follows the image prop again.
 */
import { useState } from 'react';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import { Spinner } from '../../../kit/display/spinner.tsx';
import { useObjectUrl } from '../../../kit/hooks/use-object-url.ts';
import { onDemand } from '../../../kit/on-demand.tsx';
import { DEFAULT_GUILD_COVER, guildCoverUrl } from '../../../service/pictures/cdn-url.ts';
import { pickFile } from '../../../service/pictures/pick-image.ts';
import { toast } from '../../../service/window/toast-store.ts';

const CommunityCoverCropDialog = onDemand(
  async () => (await import('./cover-crop-dialog.tsx')).CommunityCoverCropDialog,
);

/**
 * Serves both as the filter given to the file picker and as the check on what it returns.
 */
const TYPES = ['image/jpeg', 'image/png', 'image/webp'];
/**
 * In bytes, 10,485,760. A file of exactly this size is accepted.
 */
const LARGEST = 10 * 1024 * 1024;

interface HomeCoverProps {
  /**
   * Without an image the built-in cover is expected, and the strip shows a lower part of the
   * picture.
   */
  image?: string | null;
  isUniversity: boolean;
  onEditCover?: (file: File) => Promise<void>;
}

export function HomeCover({ image, isUniversity, onEditCover }: HomeCoverProps) {
  const [picked, setPicked] = useState<File>();
  // Also disables the edit button, so a second pick can't start during an upload.
  const [uploading, setUploading] = useState<File>();
  const preview = useObjectUrl(uploading);

  const pick = async () => {
    const file = await pickFile(TYPES.join());
    // Nothing was picked, so an earlier state is left as it is.
    if (!file) return;
    if (!TYPES.includes(file.type)) toast('error', '仅支持 JPG、PNG、WEBP 格式的图片');
    else if (file.size > LARGEST) toast('error', '背景图不能超过 10MB');
    else setPicked(file);
  };
  // Has no catch on purpose: a rejection must reach the crop dialog, which then shows its message
  // and keeps the crop for another attempt.
  const upload = async (cover: File) => {
    setUploading(cover);
    try {
      await onEditCover?.(cover);
      // Reached only on success. Clearing the pick unmounts the dialog, which doesn't close
      // itself.
      setPicked(undefined);
    } finally {
      // Runs on failure too, so the strip doesn't go on showing a cover that wasn't stored.
      setUploading(undefined);
    }
  };

  return (
    <div
      className={`group relative aspect-1800/445 max-h-82.5 min-h-55 w-full overflow-hidden bg-raised ${isUniversity ? 'rounded-[8px]' : 'rounded-[5px]'}`}
    >
      <Picture
        src={preview ?? guildCoverUrl(image)}
        fallback={DEFAULT_GUILD_COVER}
        loading="eager"
        // The built-in cover is taller than this strip, and its subject is near the bottom.
        className={`absolute size-full object-cover ${image ? '' : 'object-[50%_85%]'} ${isUniversity ? 'opacity-0 transition-opacity duration-200 data-[loaded=true]:opacity-100' : ''}`}
      />
      {onEditCover && (
        <IconButton
          label={uploading ? '封面上传中' : '编辑主页封面图'}
          size="l"
          disabled={uploading !== undefined}
          onClick={() => void pick()}
          className="absolute top-3 right-3 bg-black/70 opacity-0 group-hover:opacity-100 focus-visible:opacity-100 disabled:opacity-100"
        >
          {uploading ? (
            <Spinner />
          ) : (
            <Picture src="/images/channel/icon-edit-cover.svg" className="size-5 brightness-150" />
          )}
        </IconButton>
      )}
      {picked && onEditCover && (
        <CommunityCoverCropDialog file={picked} onConfirm={upload} onClose={() => setPicked(undefined)} />
      )}
    </div>
  );
}
