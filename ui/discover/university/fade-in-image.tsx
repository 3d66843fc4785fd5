import { useState } from 'react';
import { Picture } from '../../kit/display/picture.tsx';

interface FadeInImageProps {
  src: string;
  /** Its size and place. */
  className: string;
  imageClassName?: string;
}

/** A grey box over which the picture fades in. One that fails leaves the box. */
export const FadeInImage = (props: FadeInImageProps) => <ImageOfSource key={props.src} {...props} />;

function ImageOfSource({ src, className, imageClassName = '' }: FadeInImageProps) {
  const [loaded, setLoaded] = useState(false);
  return (
    <span className={`block shrink-0 overflow-hidden bg-[#25272a] ${className}`}>
      <Picture
        src={src}
        fallback={null}
        // What the cache has shows at once: cards are drawn anew as they scroll back into view.
        ref={(image) => {
          if (image?.complete && image.naturalWidth > 0) setLoaded(true);
        }}
        onLoad={() => setLoaded(true)}
        className={`size-full object-cover transition duration-200 ${loaded ? '' : 'opacity-0'} ${imageClassName}`}
      />
    </span>
  );
}
