/*
 * Draws a merit level as a badge, either as a header pill with a tooltip or as a gradient pill
 * with the picture in front. The level read from the service's text selects one palette, which
 * holds the colours for both forms and for the shine they share. The header form is handled first
 * and returns early; what follows deals with the two smaller sizes, where level 0 shows nothing.
 */
import { Tooltip } from '../kit/tooltip.tsx';
import { meritLevelOf } from './merit-level.ts';
import { Shine } from './shine.tsx';

interface Palette {
  /**
   * Passed to `style` as a whole, so its keys must be CSS property names.
   */
  header: { background: string; borderColor: string; color: string };
  /**
   * `gradient` holds only the colour stops; the badge puts them into a `linear-gradient` running
   * left to right. `glow` is the colour of the shadow.
   */
  pill: { gradient: string; border: string; glow: string };
  shine: [bright: number, dim: number];
}

/**
 * Kept apart from the list because it fills the last two rows and also serves as the fallback.
 */
const HIGHEST: Palette = {
  header: { background: '#3c2847', borderColor: '#d68cff', color: '#f6e5ff' },
  pill: { gradient: '#8426ff, #a320ff 58%, #c531ff', border: '#ffe23f', glow: 'rgba(186, 55, 255, 0.30)' },
  shine: [0.22, 0.1],
};

/**
 * The index is the level, from 0 to 6, so the order matters. Levels 5 and 6 look the same apart
 * from their text and picture.
 */
const PALETTES: readonly Palette[] = [
  {
    header: { background: '#292c31', borderColor: '#646a73', color: '#c9ced7' },
    pill: { gradient: '#30343a, #3a3f47 58%, #464c55', border: '#8b939f', glow: 'rgba(145, 154, 168, 0.16)' },
    shine: [0.16, 0.08],
  },
  {
    header: { background: '#20262a', borderColor: '#6f7987', color: '#d5dde8' },
    pill: { gradient: '#12b9f4, #21b8ff 58%, #3fc8ff', border: '#c8f6ff', glow: 'rgba(30, 205, 255, 0.28)' },
    shine: [0.28, 0.14],
  },
  {
    header: { background: '#273241', borderColor: '#6279dc', color: '#dce5ff' },
    pill: { gradient: '#3155ff, #456cff 58%, #6698ff', border: '#c7dcff', glow: 'rgba(87, 120, 255, 0.28)' },
    shine: [0.24, 0.12],
  },
  {
    header: { background: '#3f3024', borderColor: '#d48c45', color: '#ffe8c8' },
    pill: { gradient: '#ff7a23, #ff8a35 58%, #ffa567', border: '#ffdfc2', glow: 'rgba(255, 132, 46, 0.30)' },
    shine: [0.26, 0.13],
  },
  {
    header: { background: '#432a27', borderColor: '#f07c60', color: '#fff0e8' },
    pill: { gradient: '#f4472f, #ff5836 58%, #ff744c', border: '#ffd4bf', glow: 'rgba(255, 94, 58, 0.32)' },
    shine: [0.24, 0.12],
  },
  HIGHEST,
  HIGHEST,
];

/**
 * Each box is as high as its picture. The minimum width keeps short texts from shrinking the pill.
 */
const sizes = {
  compact: { box: 'h-[21px] min-w-[59px] text-[10px]', icon: 'size-[21px]' },
  message: { box: 'h-[18px] min-w-[47px] text-[9px]', icon: 'size-[18px]' },
};

export interface MeritLevelBadgeProps {
  /** As the service writes it: "LV.3", "功勋 3", or any text. */
  levelName: string;
  /** What is still missing to the next level. */
  detail?: string;
  /**
   * `header` selects a form of its own and has no entry in `sizes`.
   */
  size?: keyof typeof sizes | 'header';
  className?: string;
}

/** `<MeritLevelBadge levelName={member.merit_level_name} />` */
export function MeritLevelBadge({ levelName, detail, size = 'compact', className = '' }: MeritLevelBadgeProps) {
  const { level, text } = meritLevelOf(levelName);
  // A level outside the list takes the highest palette, so the badge has colours in any case.
  const { header, pill, shine } = PALETTES[level] ?? HIGHEST;
  const label = `功勋等级 ${text}`;
  // Read out by screen readers, since `role="img"` makes the badge a single image to them; it
  // carries the detail in every size.
  const name = detail ? `${label}，${detail}` : label;
  // Level 0 maps to picture 1, but neither form draws a picture at that level.
  const picture = `/images/merit-levels/merit-level-${Math.max(level, 1)}.png?v=20260811-clean-badge-v2`;

  // This return also narrows the type of `size`, which lets the lookup in `sizes` below compile.
  if (size === 'header') {
    return (
      <Tooltip label={detail ? `${label} · ${detail}` : label} align="end">
        <span
          role="img"
          aria-label={name}
          style={header}
          className={`relative inline-flex h-7 shrink-0 items-center gap-1 overflow-hidden rounded-full border px-2.5 text-hint font-extrabold whitespace-nowrap ${className}`}
        >
          {level > 0 && <img src={picture} alt="" className="size-4.5" />}
          {text}
          <Shine strength={shine} />
        </span>
      </Tooltip>
    );
  }

  // Only the header shows level 0; moving this check above that branch would hide it there too.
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
          background: `linear-gradient(90deg, ${pill.gradient})`,
          borderColor: pill.border,
          boxShadow: `0 2px 8px ${pill.glow}`,
        }}
        className="absolute inset-y-0 right-0 left-2 overflow-hidden rounded-full border"
      >
        <Shine strength={shine} />
      </span>
      <img src={picture} alt="" className={`relative ${icon}`} />
      <span className="relative grow pr-2 pl-0.5 text-center">{text}</span>
    </span>
  );
  // Only a message badge without a detail gets its own tooltip. Otherwise the badge is returned
  // bare, and a caller that wants the detail visible has to show it.
  return size === 'message' && !detail ? <Tooltip label={label}>{badge}</Tooltip> : badge;
}
