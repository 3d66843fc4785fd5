/*
 * Lets the user fit a picked image into the cover, either by cropping it or by showing it whole
 * over a blurred backdrop. The file first becomes an object URL, and a hidden picture loads it to
 * learn the aspect ratio. Until that is known, a spinner fills the stage and confirming is
 * disabled. On confirmation the image is painted from the original file, not from the preview, and
 * given to onConfirm. The dialog doesn't close itself on success: the parent has to unmount it.
 */
import { useRef, useState } from 'react';
import { useBusy } from '../../../kit/controls/behaviour/busy.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Chips } from '../../../kit/controls/chips.tsx';
import { CloseButton } from '../../../kit/controls/close-button.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import { Spinner } from '../../../kit/display/spinner.tsx';
import { useObjectUrl } from '../../../kit/hooks/use-object-url.ts';
import { DialogShell } from '../../../kit/layers/dialog-shell.tsx';
import { useLateFailure } from '../../../service/window/use-late-failure.ts';
import { composeContainedCommunityCover, cropCommunityCover } from './cover-image.ts';
import { ContainedPreview, CoverCropper, type CropperHandle, STAGE } from './cover-stage.tsx';

/**
 * The const assertion keeps the values as the literals 'cover' and 'contain', which are also the
 * keys of HINTS and so the type of the mode state.
 */
const MODES = [
  { value: 'cover', label: '裁剪填充' },
  { value: 'contain', label: '完整展示' },
] as const;

const HINTS = { cover: '拖动图片调整位置，使用滑杆缩放', contain: '保留整张图片，自动延展为社区封面' };

const FAILED = '上传失败，请重试';

interface CommunityCoverCropDialogProps {
  file: File;
  /** Stores the finished cover. If it rejects, the dialog stays open with its crop. */
  onConfirm: (cover: File) => Promise<void>;
  /**
   * Called when the user dismisses the dialog, but not while an upload is running, and not after a
   * successful one.
   */
  onClose: () => void;
}

/** Remount for each file. */
export function CommunityCoverCropDialog({ file, onConfirm, onClose }: CommunityCoverCropDialogProps) {
  const address = useObjectUrl(file);
  // Width divided by height, for example 1600 / 900 ≈ 1.78. It stays undefined until the hidden
  // picture has loaded with a size above zero.
  const [aspect, setAspect] = useState<number>();
  // The crop lives inside CoverCropper, which is unmounted in 'contain' mode. Switching there and
  // back therefore starts with a fresh crop.
  const [mode, setMode] = useState<keyof typeof HINTS>('cover');
  const [failed, setFailed] = useState(false);
  // Is set only while CoverCropper is mounted, and confirm uses that to tell the two modes apart.
  const cropper = useRef<CropperHandle>(null);
  const reportIfClosed = useLateFailure();

  // Covers the painting as well as the upload, so a file that can't be decoded ends in the same
  // message as a rejected upload.
  const [confirm, submitting] = useBusy(async () => {
    // Removes the alert of an earlier attempt, so it isn't shown beside the spinner of the new
    // one.
    setFailed(false);
    try {
      // No crop means that the contained preview is on screen. It can't mean that the image is
      // still loading, because the confirm button is disabled until the aspect is known.
      const crop = cropper.current?.getCropData();
      await onConfirm(await (crop ? cropCommunityCover(file, crop) : composeContainedCommunityCover(file)));
    } catch {
      setFailed(true);
      // The alert above exists only inside this dialog, so the same text is also handed over for
      // the case that the dialog has gone by now.
      reportIfClosed(FAILED);
    }
  });
  // Every way out goes through this guard, so the dialog can't be dismissed halfway through an
  // upload.
  const close = () => {
    if (!submitting) onClose();
  };

  return (
    // No scale-in animation: the cropper measures its viewport on mount.
    <DialogShell label="背景图裁剪" width={762} onClose={close} className="starting:scale-100">
      <header className="flex items-start gap-4 px-6 pt-5.5">
        <div className="grow">
          <div className="flex items-baseline gap-3">
            <h2 className="text-title font-semibold">背景图裁剪</h2>
            <span role="note" aria-label="推荐尺寸 1800 × 445 像素" className="text-hint text-faint">
              推荐尺寸：1800 × 445 px
            </span>
          </div>
          <p className="mt-0.5 text-note text-muted">{HINTS[mode]}</p>
        </div>
        <CloseButton label="关闭背景图裁剪" disabled={submitting} onClick={close} className="-mt-0.5 -mr-2" />
      </header>

      <fieldset
        disabled={submitting}
        className="min-h-0 min-w-0 overflow-y-auto px-6 pt-4 disabled:pointer-events-none"
      >
        <Chips
          label="背景图展示方式"
          chips={MODES}
          value={mode}
          onChange={setMode}
          className={`mb-3 ${aspect ? '' : 'invisible'}`}
        />
        {!address || !aspect ? (
          <div className={`${STAGE} mb-14`}>
            <Spinner label="背景图加载中" className="size-7" />
            <Picture
              hidden
              src={address}
              loading="eager"
              onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
                naturalWidth > 0 && naturalHeight > 0 && setAspect(naturalWidth / naturalHeight)
              }
            />
          </div>
        ) : mode === 'cover' ? (
          <CoverCropper ref={cropper} address={address} aspect={aspect} />
        ) : (
          <ContainedPreview address={address} />
        )}
      </fieldset>

      <footer className="flex items-center justify-end gap-2.5 px-6 pt-1 pb-6">
        {failed && (
          <p role="alert" className="grow text-note text-danger-text">
            {FAILED}
          </p>
        )}
        <Button disabled={submitting} onClick={close}>
          取消
        </Button>
        <Button look="primary" disabled={!aspect} busy={submitting} onClick={() => confirm()} className="w-27">
          {submitting ? (
            <Spinner label="背景图上传中" className="size-5 [--color-accent:var(--color-on-accent)]" />
          ) : (
            '确定并上传'
          )}
        </Button>
      </footer>
    </DialogShell>
  );
}
