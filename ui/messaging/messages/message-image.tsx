// A picture in a message, and what is known of its shape: rows are taken away and drawn again while the list scrolls,
// and a picture that had no height until it is read again would make the list jump.
import { useState } from 'react';

const ratios = new Map<string, number>();

export interface MessageImageProps {
  src: string;
  alt?: string;
  /** Width by height, when the message says it. */
  ratio?: number;
  onPreview: (src: string) => void;
}

export function MessageImage({ src, alt = '', ratio = ratios.get(src), onPreview }: MessageImageProps) {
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
          style={{ aspectRatio: ratio && `auto ${ratio}` }}
          onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
            if (naturalHeight > 0) ratios.set(src, naturalWidth / naturalHeight);
          }}
          onError={() => setFailed(src)}
          className="w-full"
        />
      )}
    </button>
  );
}
