/*
 * Renders a user's activity from the service's raw record, once as two lines of text and once as a
 * picture. Both components first pass the record through `parseMemberActivity` and work only with
 * its result. Without a recognised activity, the text falls back to hints and the picture renders
 * nothing.
 */
import { icon } from '../../kit/display/icon.tsx';
import { GamepadIcon, MusicIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { activityIconUrl } from '../pictures/cdn-url.ts';
import { ACTIVITY_TYPES, parseMemberActivity } from './presence.ts';

/** Both components take the service's raw activity record. */
interface ActivityProps {
  activity: unknown;
}

/** A user's current activity, in two lines. */
export function ActivityBadge({ activity, emptyHint }: ActivityProps & { emptyHint?: string }) {
  const known = parseMemberActivity(activity);
  // Stays null or undefined without an activity, which makes the hint appear below. With one, the
  // type's label comes first: a detail of "2 h" gives the label followed by " · 2 h", and no
  // detail gives the label alone.
  const kind = known && ACTIVITY_TYPES[known.type] + (known.detail ? ` · ${known.detail}` : '');
  return (
    <div className="min-w-0">
      <p className="truncate">{known?.name ?? '未检测到任何活动'}</p>
      <p className="truncate text-hint text-muted">{kind ?? (emptyHint || '打开游戏或音乐播放器后会自动显示')}</p>
    </div>
  );
}

/**
 * Needs an entry for every type the parser can return: `ActivityIcon` renders the looked-up value
 * as a component, and React cannot render undefined.
 */
const icons = {
  playing: GamepadIcon,
  listening: MusicIcon,
  watching: icon('M5 4h14a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2zM9 21h6M10.5 7.8v5.4l4.3-2.7z'),
};

export function ActivityIcon({ activity }: ActivityProps) {
  const known = parseMemberActivity(activity);
  if (!known) return null;
  const Icon = icons[known.type];
  return (
    <Picture
      src={activityIconUrl(known.icon)}
      fallback={<Icon className="size-7" />}
      className="size-full rounded-s object-contain"
    />
  );
}
