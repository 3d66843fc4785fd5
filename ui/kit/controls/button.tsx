import type { ButtonHTMLAttributes, MouseEvent, Ref } from 'react';
import { classes } from '../classes.ts';
import { useBusy } from './behaviour/busy.ts';
import { ignoreHeldEnter } from './behaviour/held-enter.ts';

const looks = {
  primary: 'bg-accent text-on-accent',
  plain: 'bg-hover text-text',
  ghost: 'text-muted enabled:hover:bg-hover enabled:hover:text-text',
  danger: 'bg-danger-fill text-white',
  'ghost-danger': 'text-danger-text enabled:hover:bg-danger/15',
};

const sizes = {
  s: 'h-7 gap-1 px-3 text-note [:where(&)>svg]:size-4',
  m: 'h-9 gap-1.5 px-4.5 text-body [:where(&)>svg]:size-4.5',
  l: 'h-11 gap-2 px-6 text-lead font-semibold',
};

export interface ButtonProps extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick'> {
  /** `primary` is for the main action. */
  look?: keyof typeof looks;
  size?: keyof typeof sizes;
  round?: boolean;
  /**
   * Counts a double click or a held Enter as one press: for a button that appears under the pointer, or whose action
   * must not repeat.
   */
  ignoreDoubleClick?: boolean;
  /** Forces the busy state. The button is also busy while a promise returned by `onClick` is pending. */
  busy?: boolean;
  onClick?: (event: MouseEvent<HTMLButtonElement>) => unknown;
  ref?: Ref<HTMLButtonElement>;
}

/** The shimmer on a busy button; unlike a spinner, it doesn't shift the layout. */
function Sheen() {
  return (
    <span className="absolute inset-0 animate-shimmer bg-linear-to-r from-transparent via-white/30 to-transparent bg-size-[200%_100%]" />
  );
}

/** `<Button look="primary" onClick={() => service.join(id)}>加入</Button>` */
export function Button({
  look = 'plain',
  size = 'm',
  round = false,
  ignoreDoubleClick = false,
  busy = false,
  onClick,
  className,
  type = 'button',
  ...button
}: ButtonProps) {
  const [press, pressed] = useBusy(onClick);
  const working = busy || pressed;
  return (
    <button
      onKeyDown={ignoreDoubleClick ? ignoreHeldEnter : undefined}
      {...button}
      type={type}
      // Not `disabled`, which would drop the keyboard focus.
      aria-disabled={working || undefined}
      aria-busy={working || undefined}
      onClick={(event) => (working || (ignoreDoubleClick && event.detail > 1) ? event.preventDefault() : press(event))}
      className={classes(
        `relative inline-flex shrink-0 items-center justify-center overflow-hidden ${round ? 'rounded-full' : 'rounded-s'} font-medium whitespace-nowrap transition enabled:hover:brightness-112 enabled:active:brightness-95 disabled:opacity-45 aria-busy:cursor-progress aria-busy:opacity-60 ${looks[look]} ${sizes[size]}`,
        className,
      )}
    >
      {button.children}
      {working && <Sheen />}
    </button>
  );
}
