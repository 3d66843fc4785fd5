import { Picture } from '../../kit/display/picture.tsx';
import { DEFAULT_GUILD_AVATAR, guildAvatarUrl } from '../pictures/cdn-url.ts';

interface GuildIconProps {
  /** An object key or a URL. */
  icon?: string | null;
  alt?: string;
  /** Replaces the built-in picture for a missing or broken icon. */
  fallback?: string;
  /** The icon's size and corners: `size-11 rounded-m`. */
  className: string;
}

export function GuildIcon({ icon, alt = '', fallback, className }: GuildIconProps) {
  // The built-in picture has its own border, so it is scaled up to crop that off.
  const builtIn = <Picture src={DEFAULT_GUILD_AVATAR} alt={alt} className="size-full scale-122 object-cover" />;
  return (
    <span className={`block shrink-0 overflow-hidden bg-hover ${className}`}>
      <Picture
        src={icon && guildAvatarUrl(icon)}
        fallback={fallback ?? builtIn}
        alt={alt}
        className="size-full object-cover"
      />
    </span>
  );
}
