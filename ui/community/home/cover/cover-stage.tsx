// The two ways to fit an image into the cover, as the crop dialog shows them.
import { ImageCropper, useImageCropper } from '@ark-ui/react/image-cropper';
import { type Ref, useImperativeHandle } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Slider } from '../../../kit/controls/slider.tsx';
import { RefreshIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { COVER_ASPECT, type Crop } from './cover-image.ts';

/**
 * Shared by the loading state, the cropper and the contained preview, so the stage keeps its
 * height when one replaces another. The latter two states add a bottom margin as tall as the
 * cropper's slider row, which keeps the dialog from jumping.
 */
export const STAGE =
  'flex h-[min(340px,45vh)] min-h-57.5 items-center justify-center overflow-hidden rounded-m bg-[#090a0c]';

/**
 * Texts for assistive technology, in the language of the rest of the interface.
 */
const TRANSLATIONS: ImageCropper.RootProps['translations'] = {
  rootLabel: '背景图裁剪区域',
  rootRoleDescription: '图片裁剪',
  previewLoading: '背景图加载中',
  // A zoom that isn't known yet is read out as 1.00.
  previewDescription: ({ zoom }) => `缩放 ${(zoom ?? 1).toFixed(2)} 倍`,
  selectionLabel: () => '裁剪框',
  selectionRoleDescription: '裁剪框',
  selectionInstructions: '用方向键移动图片，用加号和减号缩放',
  selectionValueText: ({ width, height }) => `宽 ${width}，高 ${height}`,
};

/**
 * Lets the dialog ask for the crop at the moment of confirming, so it needn't follow each drag and
 * zoom step.
 */
export interface CropperHandle {
  /**
   * The result is in the image's own pixels, whatever size the stage has on screen.
   */
  getCropData(): Crop;
}

interface CoverCropperProps {
  ref: Ref<CropperHandle>;
  /**
   * The object URL of the picked file; it must stay valid while the cropper is shown.
   */
  address: string;
  /** The image's width divided by its height. */
  aspect: number;
}

/**
 * The frame is fixed and the image moves and zooms beneath it, between 1 and 3 times, the same
 * range as the slider's. The viewport takes the image's aspect ratio: from 2.1 upwards it fills
 * the stage's width, below that its height. An image of 3000 × 1000 pixels fills the width, one of
 * 1000 × 1000 the height.
 */
export function CoverCropper({ ref, address, aspect }: CoverCropperProps) {
  const cropper = useImageCropper({
    aspectRatio: COVER_ASPECT,
    fixedCropArea: true,
    minZoom: 1,
    maxZoom: 3,
    // The frame in a tall image is smaller than the cropper's own minimum.
    minWidth: 1,
    minHeight: 1,
    translations: TRANSLATIONS,
  });
  // Has no dependency list, so the handle is rebuilt on each render and reads the current cropper.
  useImperativeHandle(ref, () => ({
    getCropData() {
      // The cropper rounds its frame to screen pixels, which can distort the crop's aspect ratio.
      const { x, y, width } = cropper.getCropData();
      // Derives the height from the width and ignores the cropper's own. A width of 1000 gives
      // 1000 / 4.045 ≈ 247. The limit matters for very wide images, where rounding could ask for
      // more rows than the image has.
      const height = Math.min(Math.round(width / COVER_ASPECT), cropper.naturalSize.height);
      // The new height can be larger than the one y was chosen for, so y moves up where needed. In
      // an image 500 pixels high, a crop of 247 can start at 253 at the latest.
      return { x, y: Math.min(y, cropper.naturalSize.height - height), width, height };
    },
  }));
  return (
    <>
      <ImageCropper.RootProvider value={cropper} className={STAGE}>
        <ImageCropper.Viewport
          style={{ aspectRatio: aspect }}
          className={`shrink-0 cursor-grab active:cursor-grabbing ${aspect >= 2.1 ? 'w-full' : 'h-full'}`}
        >
          <ImageCropper.Image src={address} alt="待裁剪的社区背景图" className="absolute size-full" />
          <ImageCropper.Selection className="border-2 border-white shadow-[0_0_0_2000px_rgb(0_0_0/0.58)] -outline-offset-2">
            <span className="absolute inset-x-0 inset-y-1/3 border-y border-white/35" />
            <span className="absolute inset-x-1/3 inset-y-0 border-x border-white/35" />
          </ImageCropper.Selection>
        </ImageCropper.Viewport>
      </ImageCropper.RootProvider>
      <div className="flex h-14 items-center gap-3 text-note whitespace-nowrap text-muted">
        缩小
        <Slider label="背景图缩放" min={1} max={3} step={0.01} value={cropper.zoom} onChange={cropper.setZoom} />
        放大
        <Button look="ghost" size="s" onClick={() => cropper.reset()}>
          <RefreshIcon />
          重置
        </Button>
      </div>
    </>
  );
}

/** Approximates the output of `composeContainedCommunityCover`. */
export const ContainedPreview = ({ address }: { address: string }) => (
  <div className={`${STAGE} mb-14`}>
    <div style={{ aspectRatio: COVER_ASPECT }} className="relative w-full overflow-hidden">
      <Picture src={address} className="absolute size-full scale-110 object-cover opacity-80 blur-md" />
      <span className="absolute inset-0 bg-black/25" />
      <Picture src={address} alt="社区背景图完整展示预览" className="absolute size-full object-contain" />
    </div>
  </div>
);
