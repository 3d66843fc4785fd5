// A picture of 60 kB can have half a billion pixels, and Chromium decodes them all to draw it: a few of those take all
// memory and end the page. So a picture stays invisible until it has loaded, and is then drawn only if a camera could
// have taken it.

const MOST_PIXELS = 100_000_000;

export const isTooLarge = ({ naturalWidth, naturalHeight }: HTMLImageElement): boolean =>
  naturalWidth * naturalHeight > MOST_PIXELS;

/** For pictures in HTML from elsewhere, whose attributes must stay as they are. `Picture` does the same by itself. */
export function hideUntilLoaded(images: Iterable<HTMLImageElement>): void {
  for (const image of images) {
    const hidden = image.animate({ visibility: ['hidden', 'hidden'] }, { duration: 1, fill: 'both' });
    image.addEventListener('load', () => isTooLarge(image) || hidden.cancel());
    image.addEventListener('error', () => hidden.cancel());
  }
}

/** Shows a slow picture as soon as its size is known, for which there is no event: `<Picture ref={showWhileLoading} />` */
export function showWhileLoading(image: HTMLImageElement | null): () => void {
  const timer = setInterval(() => {
    if (!image?.naturalWidth) return;
    clearInterval(timer);
    if (!isTooLarge(image)) image.dataset.loaded = 'true';
  }, 100);
  return () => clearInterval(timer);
}

/** Decodes a picture that the page doesn't show. */
export async function decodePicture(image: HTMLImageElement): Promise<void> {
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = reject;
  });
  if (isTooLarge(image)) throw new Error('The picture is too large');
  await image.decode();
}
