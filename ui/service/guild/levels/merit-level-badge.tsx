/*
 * Shows a member's merit level as a badge in one of two forms: a flat pill with a tooltip for
 * headers, or an italic gradient pill with the picture overlapping its left end. `meritLevelOf`
 * turns the service's text into a level and a display text. The level then picks a row in a colour
 * table and the picture, so both tables must stay in level order, starting at 0. Level 0 appears
 * in the header form only.
 */
import { Picture } from '../../../kit/display/picture.tsx';
import { Tooltip } from '../../../kit/layers/tooltip.tsx';
import { meritLevelOf } from './merit-level.ts';
import { Shine } from './shine.tsx';

/** By level: background, border and text. */
const HEADERS = [
  ['#292c31', '#646a73', '#c9ced7'],
  ['#20262a', '#6f7987', '#d5dde8'],
  ['#273241', '#6279dc', '#dce5ff'],
  ['#3f3024', '#d48c45', '#ffe8c8'],
  ['#432a27', '#f07c60', '#fff0e8'],
  ['#3c2847', '#d68cff', '#f6e5ff'],
] as const;

/** By level: gradient, border, glow, and the opacity of the shine's two stripes. */
const PILLS = [
  ['#30343a, #3a3f47 58%, #464c55', '#8b939f', 'rgba(145, 154, 168, 0.16)', [0.16, 0.08]],
  ['#12b9f4, #21b8ff 58%, #3fc8ff', '#c8f6ff', 'rgba(30, 205, 255, 0.28)', [0.28, 0.14]],
  ['#3155ff, #456cff 58%, #6698ff', '#c7dcff', 'rgba(87, 120, 255, 0.28)', [0.24, 0.12]],
  ['#ff7a23, #ff8a35 58%, #ffa567', '#ffdfc2', 'rgba(255, 132, 46, 0.30)', [0.26, 0.13]],
  ['#f4472f, #ff5836 58%, #ff744c', '#ffd4bf', 'rgba(255, 94, 58, 0.32)', [0.24, 0.12]],
  ['#8426ff, #a320ff 58%, #c531ff', '#ffe23f', 'rgba(186, 55, 255, 0.30)', [0.22, 0.1]],
] as const;

/**
 * The picture is as tall as its box. `header` has no entry here, because that form returns before
 * the lookup.
 */
const sizes = {
  compact: { box: 'h-[21px] min-w-[59px] text-[10px]', icon: 'size-[21px]' },
  message: { box: 'h-[18px] min-w-[47px] text-[9px]', icon: 'size-[18px]' },
};

interface MeritLevelBadgeProps {
  /** As the service writes it: "LV.3", "功勋 3", or any text. */
  levelName: string;
  /** The progress still needed for the next level. */
  detail?: string;
  size?: keyof typeof sizes | 'header';
  className?: string;
}

/** `<MeritLevelBadge levelName={member.merit_level_name} />` */
export function MeritLevelBadge({ levelName, detail, size = 'compact', className = '' }: MeritLevelBadgeProps) {
  // "LV.3" gives level 3 and 默契战友; a text without a recognised number gives level 1 and is shown
  // as it stands.
  const { level, text } = meritLevelOf(levelName);
  // The two highest levels share their colours.
  const [background, borderColor, color] = HEADERS[level] ?? HEADERS[5];
  // The rows run from 0 to 5, so level 6 finds none and falls back to row 5.
  const [gradient, rim, glow, shine] = PILLS[level] ?? PILLS[5];
  const label = `功勋等级 ${text}`;
  const name = detail ? `${label}，${detail}` : label;
  // The minimum of 1 only matters for level 0, where neither form draws the picture.
  const picture = `/images/merit-levels/merit-level-${Math.max(level, 1)}.png?v=20260811-clean-badge-v2`;

  if (size === 'header') {
    return (
      <Tooltip label={detail ? `${label} · ${detail}` : label} align="end">
        <span
          role="img"
          aria-label={name}
          style={{ background, borderColor, color }}
          className={`relative inline-flex h-7 shrink-0 items-center gap-1 overflow-hidden rounded-full border px-2.5 text-hint font-extrabold whitespace-nowrap ${className}`}
        >
          {level > 0 && <Picture src={picture} className="size-4.5" />}
          {text}
          <Shine strength={shine} />
        </span>
      </Tooltip>
    );
  }

  // Must come after the header branch, which does show level 0, as text without a picture.
  if (level === 0) return null;
  const { box, icon } = sizes[size];
  const badge = (
    <span
      role="img"
      aria-label={name}
      className={`relative inline-flex shrink-0 items-center font-black whitespace-nowrap text-white italic ${box} ${className}`}
    >
      <span
        style={{
          background: `linear-gradient(90deg, ${gradient})`,
          borderColor: rim,
          boxShadow: `0 2px 8px ${glow}`,
        }}
        className="absolute inset-y-0 right-0 left-2 overflow-hidden rounded-full border"
      >
        <Shine strength={shine} />
      </span>
      <Picture src={picture} className={`relative ${icon}`} />
      <span className="relative grow pr-2 pl-0.5 text-center">{text}</span>
    </span>
  );
  // With a `detail`, or in the compact size, the badge comes back bare, and the detail is then
  // only in its `aria-label`.
  return size === 'message' && !detail ? <Tooltip label={label}>{badge}</Tooltip> : badge;
}
