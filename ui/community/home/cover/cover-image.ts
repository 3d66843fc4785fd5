/** Turns a picked image into the cover of a community home. */

const COMMUNITY_COVER_SIZE = { width: 1800, height: 445 };
const { width: WIDTH, height: HEIGHT } = COMMUNITY_COVER_SIZE;
/**
 * About 4.04. The cropper's frame and the preview use the same ratio, so what they show matches
 * the output.
 */
export const COVER_ASPECT = WIDTH / HEIGHT;

/** A rectangle in the image's own pixels. */
export interface Crop {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * PNG and WebP keep their type, and everything else becomes JPEG. Only the last extension is
 * replaced: 'team.photo.gif' becomes 'team.photo-cover.jpg'. PNG has no quality because its
 * encoding is lossless.
 */
export function coverOutputFormat({ name, type }: Pick<File, 'name' | 'type'>) {
  const base = `${name.replace(/\.[^.]+$/, '') || 'community-cover'}-cover`;
  if (type === 'image/png') return { name: `${base}.png`, type };
  if (type === 'image/webp') return { name: `${base}.webp`, type, quality: 0.96 };
  return { name: `${base}.jpg`, type: 'image/jpeg', quality: 0.96 };
}

/** An image that already matches the cover is returned unchanged. */
export const cropCommunityCover = (file: File, { x, y, width, height }: Crop): Promise<File> =>
  withImage(file, async (image) => {
    // Allows half a pixel of difference per value. Both this and the image's own size must match:
    // a 1800 × 445 crop from a 3600 × 890 image still has to be painted.
    const isWhole = [x, y, width - WIDTH, height - HEIGHT].every((difference) => Math.abs(difference) <= 0.5);
    if (isWhole && image.width === WIDTH && image.height === HEIGHT) return file;
    return paintCover(file, (surface) => surface.drawImage(image, x, y, width, height, 0, 0, WIDTH, HEIGHT));
  });

/** The whole image, over a blurred and darkened copy that fills the rest. */
export const composeContainedCommunityCover = (file: File): Promise<File> =>
  withImage(file, (image) =>
    paintCover(file, (surface) => {
      const fill = (colour: string) => {
        surface.fillStyle = colour;
        surface.fillRect(0, 0, WIDTH, HEIGHT);
      };
      // Math.max fills the cover and Math.min fits inside it. For an 890 × 890 image, max scales
      // to 1800 × 1800 with the top at -677.5, and min scales to 445 × 445 with the left edge at
      // 677.5.
      const drawCentred = (choose: typeof Math.min) => {
        const scale = choose(WIDTH / image.width, HEIGHT / image.height);
        const [width, height] = [image.width * scale, image.height * scale];
        surface.drawImage(image, (WIDTH - width) / 2, (HEIGHT - height) / 2, width, height);
      };
      // The order matters, since each step paints over the last: base colour, blurred copy, dark
      // veil, sharp image. The base shows through where the blur fades at the edges or the image
      // is transparent.
      fill('#090a0c');
      surface.filter = 'blur(32px)';
      drawCentred(Math.max);
      // Without this reset the veil and the sharp image would be blurred too.
      surface.filter = 'none';
      fill('rgba(4, 6, 10, 0.28)');
      drawCentred(Math.min);
    }),
  );

async function withImage(file: File, work: (image: ImageBitmap) => Promise<File>): Promise<File> {
  // Applies the orientation stored in the photo. If the call with options is rejected, it is tried
  // once more without them; a second rejection reaches the caller.
  const image = await createImageBitmap(file, { imageOrientation: 'from-image' }).catch(() => createImageBitmap(file));
  try {
    // The await holds back the finally block, so the bitmap stays open until the work has settled.
    return await work(image);
  } finally {
    image.close();
  }
}

async function paintCover(picked: File, paint: (surface: CanvasRenderingContext2D) => void): Promise<File> {
  const canvas = Object.assign(document.createElement('canvas'), COMMUNITY_COVER_SIZE);
  const surface = canvas.getContext('2d');
  if (!surface) throw new Error('浏览器不支持图片裁剪');
  surface.imageSmoothingQuality = 'high';
  // Runs synchronously, so the canvas is complete before it is encoded.
  paint(surface);
  const { name, type, quality } = coverOutputFormat(picked);
  const bytes = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  // toBlob reports a failed encoding as null and doesn't throw.
  if (!bytes) throw new Error('无法生成裁剪后的封面图');
  return new File([bytes], name, { type });
}
