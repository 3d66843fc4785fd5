/*
 * Draws an icon-only button, named by `label` for assistive technology and, unless `tip` is false,
 * in a tooltip. A press runs `onClick` through `useBusy`; while its promise is pending or the
 * caller sets `busy`, further presses are dropped.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import type { Side } from '../layers/place.ts';
import { Tooltip } from '../layers/tooltip.tsx';
import { useBusy } from './behaviour/busy.ts';
import type { ButtonProps } from './button.tsx';

const looks = {
  quiet: 'text-muted enabled:hover:bg-hover enabled:hover:text-text aria-pressed:bg-hover aria-pressed:text-text',
  filled: 'bg-hover text-muted enabled:hover:text-text enabled:hover:brightness-112 aria-pressed:text-text',
  danger: 'bg-danger-fill text-white enabled:hover:brightness-112',
};

/**
 * `:where(&)` adds no specificity, so a size class on the icon itself wins over these defaults.
 */
const sizes = {
  s: 'size-6 [:where(&)>svg]:size-3.5',
  m: 'size-8 [:where(&)>svg]:size-4.5',
  l: 'size-10 [:where(&)>svg]:size-5',
};

export interface IconButtonProps extends Omit<ButtonProps, 'look' | 'size'> {
  /** The tooltip and the accessible name. */
  label: string;
  children: ReactNode;
  look?: keyof typeof looks;
  /** 24, 32 or 40 px. */
  size?: keyof typeof sizes;
  /** The pressed state of a toggle button. */
  on?: boolean;
  /** The tooltip's side; false for no tooltip. */
  tip?: Side | false;
}

/** `<IconButton label="搜索" onClick={open}><SearchIcon /></IconButton>` */
export function IconButton({
  label,
  look = 'quiet',
  size = 'm',
  round = false,
  ignoreDoubleClick = false,
  on,
  tip = 'bottom',
  busy = false,
  onClick,
  className,
  ...button
}: IconButtonProps) {
  const [press, pressed] = useBusy(onClick);
  const working = busy || pressed;
  // The caller's props are spread first, so they can't replace the attributes set after them.
  // `event.detail` counts clicks: the second of a double click has 2 and is dropped if asked,
  // while a key press has 0 and passes. Without `on`, `aria-pressed` is left out and the button
  // isn't announced as a toggle.
  const drawn = (
    <button
      type="button"
      {...button}
      aria-label={label}
      aria-pressed={on}
      aria-disabled={working || undefined}
      aria-busy={working || undefined}
      onClick={(event) => (working || (ignoreDoubleClick && event.detail > 1) ? event.preventDefault() : press(event))}
      className={classes(
        `relative grid shrink-0 place-items-center ${round ? 'rounded-full' : 'rounded-s'} transition disabled:opacity-45 aria-busy:animate-pulse ${sizes[size]} ${looks[look]}`,
        className,
      )}
    />
  );
  return tip ? (
    <Tooltip label={label} side={tip}>
      {drawn}
    </Tooltip>
  ) : (
    drawn
  );
}
