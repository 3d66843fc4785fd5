import { Picture } from '../../kit/display/picture.tsx';
import { DEFAULT_GUILD_AVATAR, guildAvatarUrl } from '../pictures/cdn-url.ts';

interface GuildIconProps {
  /** An object key or an address. */
  icon?: string | null;
  alt?: string;
  /** Another picture than the built-in one for an icon that is missing or fails. */
  fallback?: string;
  /** Its size and corners: `size-11 rounded-m`. */
  className: string;
}

export function GuildIcon({ icon, alt = '', fallback, className }: GuildIconProps) {
  // The built-in picture has a border of its own, which the icon cuts off.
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
