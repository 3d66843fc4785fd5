import { type SyntheticEvent, useState } from 'react';

const ratios = new Map<string, number>();

/**
 * Lets a picture have its height before it is there: rows come and go while a list scrolls, and would make it jump.
 * The ratio is width by height; without one it is known from the second time on.
 */
export const keepShape = (src: string, ratio = ratios.get(src)) => ({
  style: { aspectRatio: ratio && `auto ${ratio}` },
  onLoad: ({ currentTarget: { naturalWidth, naturalHeight } }: SyntheticEvent<HTMLImageElement>) => {
    if (naturalHeight > 0) ratios.set(src, naturalWidth / naturalHeight);
  },
});

export interface MessageImageProps {
  src: string;
  alt?: string;
  /** Width by height, when the message says it. */
  ratio?: number;
  onPreview: (src: string) => void;
}

export function MessageImage({ src, alt = '', ratio, onPreview }: MessageImageProps) {
  const [failed, setFailed] = useState('');
  return (
    <button
      type="button"
      aria-label="预览图片"
      onClick={(event) => {
        event.stopPropagation();
        onPreview(src);
      }}
      className="my-1 block w-60 max-w-full cursor-zoom-in overflow-hidden rounded-m bg-raised"
    >
      {failed === src ? (
        <span className="block px-3 py-2.5 text-left text-note text-muted">{alt || '图片加载失败'}</span>
      ) : (
        <img
          src={src}
          alt={alt}
          draggable={false}
          {...keepShape(src, ratio)}
          onError={() => setFailed(src)}
          className="w-full"
        />
      )}
    </button>
  );
}
