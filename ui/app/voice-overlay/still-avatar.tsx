import { useEffect, useRef } from 'react';
import { DEFAULT_USER_AVATAR } from '../../service/cdn-url.ts';

const SIDE = 20;

/** An avatar that never moves: an animated one would have the game's picture composed anew with each of its frames. */
export function StillAvatar({ src }: { src: string }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    const image = new Image();
    image.onload = () => {
      // Kept in plain memory, it needs no layer of its own on the graphics card.
      const context = canvas.current?.getContext('2d', { willReadFrequently: true });
      if (!context) return;
      const { width } = context.canvas;
      const side = Math.min(image.naturalWidth, image.naturalHeight);
      const [x, y] = [(image.naturalWidth - side) / 2, (image.naturalHeight - side) / 2];
      context.imageSmoothingQuality = 'high';
      context.clearRect(0, 0, width, width);
      context.drawImage(image, x, y, side, side, 0, 0, width, width);
    };
    image.onerror = () => {
      if (!image.src.endsWith(DEFAULT_USER_AVATAR)) image.src = DEFAULT_USER_AVATAR;
    };
    image.src = src;
    return () => {
      image.onload = image.onerror = null;
    };
  }, [src]);
  const pixels = Math.ceil(SIDE * devicePixelRatio);
  return <canvas ref={canvas} width={pixels} height={pixels} className="size-5 rounded-full" />;
}
