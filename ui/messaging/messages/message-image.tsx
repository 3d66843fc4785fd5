import { showWhileLoading } from '../../kit/display/large-pictures.ts';
import { Picture } from '../../kit/display/picture.tsx';

interface MessageImageProps {
  src: string;
  alt?: string;
  /** The aspect ratio, if the message has one. */
  ratio?: number;
  /** Inside a text: keeps its natural size, up to the width of a standalone picture. */
  inline?: boolean;
  onPreview: (src: string) => void;
}

export function MessageImage({ src, alt = '', ratio, inline = false, onPreview }: MessageImageProps) {
  return (
    <button
      type="button"
      aria-label="预览图片"
      onClick={(event) => {
        event.stopPropagation();
        onPreview(src);
      }}
      className={`my-1 block max-w-full cursor-zoom-in overflow-hidden ${inline ? 'min-h-6 min-w-6 rounded-s' : 'w-60 rounded-m bg-raised'}`}
    >
      <Picture
        ref={showWhileLoading}
        src={src}
        alt={alt}
        ratio={ratio ?? 'remembered'}
        fallback={<span className="block px-3 py-2.5 text-left text-note text-muted">{alt || '图片加载失败'}</span>}
        className={`max-h-120 ${inline ? 'max-w-60 object-contain' : 'w-full object-cover object-top'}`}
      />
    </button>
  );
}
