import { Picture } from '../../kit/display/picture.tsx';

export interface MessageImageProps {
  src: string;
  alt?: string;
  /** Width by height, when the message says it. */
  ratio?: number;
  onPreview: (src: string) => void;
}

export function MessageImage({ src, alt = '', ratio, onPreview }: MessageImageProps) {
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
      <Picture
        src={src}
        alt={alt}
        ratio={ratio ?? 'remembered'}
        fallback={<span className="block px-3 py-2.5 text-left text-note text-muted">{alt || '图片加载失败'}</span>}
        className="w-full"
      />
    </button>
  );
}
