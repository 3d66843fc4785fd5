import { Picture } from '../../kit/display/picture.tsx';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { AnimatedCover } from './animated-cover.tsx';

interface CommunityCoverProps {
  /** An object key, or empty for a community without a cover. */
  cover: string;
  playing: boolean;
  /** Positions the cover on the card. */
  className: string;
}

export function CommunityCover({ cover, playing, className }: CommunityCoverProps) {
  return (
    <div className={`absolute grid place-items-center bg-linear-to-br from-hover to-window ${className}`}>
      {cover ? (
        <AnimatedCover src={cdnUrl(cover)} playing={playing} />
      ) : (
        <Picture src="/images/logo-text.svg" className="w-28 opacity-16" />
      )}
    </div>
  );
}
