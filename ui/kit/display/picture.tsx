import { type ComponentProps, type ReactElement, type SyntheticEvent, useState } from 'react';
import { isTooLarge } from './large-pictures.ts';

export interface PictureProps extends Omit<ComponentProps<'img'>, 'src'> {
  src?: string | null;
  /**
   * Shown when `src` is missing or fails: another URL, an element, or nothing at all (`null`). By default the picture's
   * space is left blank.
   */
  fallback?: string | ReactElement | null;
  /**
   * Reserves the height of a picture that has only a width, to avoid layout shift: the aspect ratio, or `remembered`
   * for the ratio measured when it was last shown.
   */
  ratio?: number | 'remembered';
}

const BLANK = "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' width='1' height='1'/%3E";
/** Fails to load. */
const NOTHING = 'data:,';
const ratios = new Map<string, number>();

/**
 * Chromium draws an SVG on the page's own thread and without a limit, so one from another user could freeze the window.
 * The main process refuses those from the web, but doesn't see data URLs.
 */
function withoutEmbeddedSvg(address: string): string {
  if (/^(\/|https?:|blob:)/i.test(address)) return address;
  return /^data:(?!image\/(?!svg))/i.test(URL.parse(address)?.href ?? '') ? NOTHING : address;
}

/**
 * Used for every image: lazy, not draggable, and never shows the browser's broken-image icon. `data-loaded` becomes
 * true once loading has ended, or earlier with `showWhileLoading`; until then the image is invisible.
 */
export const Picture = (props: PictureProps) => <PictureOfSource key={props.src} {...props} />;

function PictureOfSource({ src, fallback, ratio, alt = '', style, ref, onLoad, onError, ...image }: PictureProps) {
  const [failed, setFailed] = useState<string[]>([]);
  const address = [src, fallback].find(
    (one): one is string => typeof one === 'string' && !!one && !failed.includes(one),
  );
  if (!address && typeof fallback === 'object') return fallback;

  const fail = (event: SyntheticEvent<HTMLImageElement>) => {
    if (address) setFailed([...failed, address]);
    if (address === src) onError?.(event);
  };
  const reserved = ratio === 'remembered' ? ratios.get(src ?? '') : ratio;
  return (
    <img
      loading="lazy"
      draggable={false}
      {...image}
      ref={(element) => {
        // One from the cache shows at once.
        if (element?.complete && element.naturalWidth > 0 && !isTooLarge(element)) element.dataset.loaded = 'true';
        if (typeof ref === 'function') return ref(element);
        if (ref) ref.current = element;
      }}
      src={address ? withoutEmbeddedSvg(address) : BLANK}
      alt={alt}
      data-loaded={!address}
      style={reserved ? { aspectRatio: address ? `auto ${reserved}` : reserved, ...style } : style}
      onLoad={(event) => {
        if (isTooLarge(event.currentTarget)) return fail(event);
        // Set on the DOM, not as state, to avoid one re-render per loaded picture.
        event.currentTarget.dataset.loaded = 'true';
        if (address !== src || !src) return;
        const { naturalWidth, naturalHeight } = event.currentTarget;
        if (ratio === 'remembered' && naturalHeight > 0) ratios.set(src, naturalWidth / naturalHeight);
        onLoad?.(event);
      }}
      onError={fail}
    />
  );
}
