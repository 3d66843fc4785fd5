import { useEffect, useRef, useState } from 'react';
import { isTooLarge } from '../../kit/display/large-pictures.ts';
import { Picture } from '../../kit/display/picture.tsx';

const LONGEST_SIDE = 1024;

const layer = 'pointer-events-none absolute inset-0 size-full object-cover';

/** A cover may be an animation. It shows as a still frame, and runs only while `playing`. */
export function AnimatedCover({ src, playing }: { src: string; playing: boolean }) {
  return <Cover key={src} src={src} playing={playing} />;
}

function Cover({ src, playing }: { src: string; playing: boolean }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // The effect runs again whenever the hidden discover page is shown again; the still frame is already drawn then.
  const drawn = useRef(false);
  const [running, setRunning] = useState(false);
  if (running && !playing) setRunning(false);

  useEffect(() => {
    if (drawn.current) return;
    const image = new Image();
    const draw = () => {
      drawn.current = canvas.current !== null && drawStill(image, canvas.current);
      drop();
    };
    const drop = () => {
      image.onload = null;
      // Ends the download. Not by removing `src`: Chromium keeps a detached image without one for ever.
      image.src = 'data:,';
    };
    image.onload = draw;
    image.src = src;
    if (image.complete) draw();
    return drop;
  }, [src]);

  return (
    <>
      <canvas ref={canvas} width={1} height={1} className={`${layer} ${running ? 'invisible' : ''}`} />
      {playing && (
        <Picture
          src={src}
          fallback={null}
          loading="eager"
          onLoad={() => setRunning(true)}
          className={`${layer} ${running ? '' : 'invisible'}`}
        />
      )}
    </>
  );
}

/** Hands the canvas a finished bitmap: a 2D canvas would be copied again with every frame of the page. */
function drawStill(image: HTMLImageElement, canvas: HTMLCanvasElement): boolean {
  const { naturalWidth, naturalHeight } = image;
  if (!naturalWidth || !naturalHeight || isTooLarge(image)) return false;
  const scale = Math.min(1, LONGEST_SIDE / Math.max(naturalWidth, naturalHeight));
  const width = Math.max(1, Math.round(naturalWidth * scale));
  const height = Math.max(1, Math.round(naturalHeight * scale));
  const frame = new OffscreenCanvas(width, height);
  const pen = frame.getContext('2d');
  const output = canvas.getContext('bitmaprenderer');
  if (!pen || !output) return false;
  pen.drawImage(image, 0, 0, width, height);
  Object.assign(canvas, { width, height });
  output.transferFromImageBitmap(frame.transferToImageBitmap());
  return true;
}
