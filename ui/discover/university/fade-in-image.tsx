import { useState } from 'react';
import { Picture } from '../../kit/display/picture.tsx';

interface FadeInImageProps {
  src: string;
  /** The box's size and position. */
  className: string;
  imageClassName?: string;
}

/** A picture that fades in over a grey box. If it fails to load, the box stays. */
export const FadeInImage = (props: FadeInImageProps) => <ImageOfSource key={props.src} {...props} />;

function ImageOfSource({ src, className, imageClassName = '' }: FadeInImageProps) {
  const [loaded, setLoaded] = useState(false);
  return (
    <span className={`block shrink-0 overflow-hidden bg-[#25272a] ${className}`}>
      <Picture
        src={src}
        fallback={null}
        // Show a cached image at once: cards remount as they scroll back into view.
        ref={(image) => {
          if (image?.complete && image.naturalWidth > 0) setLoaded(true);
        }}
        onLoad={() => setLoaded(true)}
        className={`size-full object-cover transition duration-200 ${loaded ? '' : 'opacity-0'} ${imageClassName}`}
      />
    </span>
  );
}
