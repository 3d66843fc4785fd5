import { type ComponentProps, type ReactElement, useState } from 'react';

export interface PictureProps extends Omit<ComponentProps<'img'>, 'src'> {
  src?: string | null;
  /**
   * Shown when there is no `src` or it fails: another address, an element in the picture's place, or nothing at all
   * (`null`). Without one the picture's room stays, blank.
   */
  fallback?: string | ReactElement | null;
  /**
   * Reserves the height of a picture that has only a width, so that a list doesn't jump: width by height, or
   * `remembered` for the ratio that it had when it was last shown.
   */
  ratio?: number | 'remembered';
}

const BLANK = "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' width='1' height='1'/%3E";
const ratios = new Map<string, number>();

/**
 * Every image of the application: lazy, not draggable, and never the browser's broken-image sign. `data-loaded` turns
 * true once there is nothing more to wait for.
 */
export const Picture = (props: PictureProps) => <PictureOfSource key={props.src} {...props} />;

function PictureOfSource({ src, fallback, ratio, alt = '', style, onLoad, onError, ...image }: PictureProps) {
  const [failed, setFailed] = useState<string[]>([]);
  const address = [src, fallback].find(
    (one): one is string => typeof one === 'string' && !!one && !failed.includes(one),
  );
  if (!address && typeof fallback === 'object') return fallback;

  const reserved = ratio === 'remembered' ? ratios.get(src ?? '') : ratio;
  return (
    <img
      loading="lazy"
      draggable={false}
      {...image}
      src={address ?? BLANK}
      alt={alt}
      data-loaded={!address}
      style={reserved ? { aspectRatio: address ? `auto ${reserved}` : reserved, ...style } : style}
      onLoad={(event) => {
        // Not as state: a list of pictures would be rendered once more for each of them.
        event.currentTarget.dataset.loaded = 'true';
        if (address !== src || !src) return;
        const { naturalWidth, naturalHeight } = event.currentTarget;
        if (ratio === 'remembered' && naturalHeight > 0) ratios.set(src, naturalWidth / naturalHeight);
        onLoad?.(event);
      }}
      onError={(event) => {
        if (address) setFailed([...failed, address]);
        if (address === src) onError?.(event);
      }}
    />
  );
}
