/*
 * Draws a checkbox whose state the caller holds. A native input, visually hidden but still
 * focusable, takes the clicks and keys, and the box beside it is styled from the input's state.
 * Both sit in one label, so a press on the box or the text toggles the input.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { CheckIcon } from '../display/icons.ts';

interface CheckboxProps {
  checked: boolean;
  /**
   * Gets the requested state; the tick changes only when the caller passes it back as `checked`.
   */
  onChange: (checked: boolean) => void;
  children?: ReactNode;
  /** The accessible name, when there is no visible text. */
  label?: string;
  disabled?: boolean;
  shape?: 'round' | 'square';
  /** A box of 16 or 20 px. */
  size?: 'm' | 'l';
  className?: string;
}

/** `<Checkbox checked={remember} onChange={setRemember}>不再提示</Checkbox>` */
export function Checkbox({
  checked,
  onChange,
  children,
  label,
  disabled,
  shape = 'square',
  size = 'm',
  className,
}: CheckboxProps) {
  // The input must stay before the box, since `peer-*` classes style only later siblings.
  // `relative` keeps the absolutely positioned input inside the label.
  return (
    <label
      className={classes(
        'relative inline-flex min-h-6 min-w-6 cursor-pointer items-center gap-2 text-note text-muted has-disabled:cursor-default has-disabled:opacity-45',
        className,
      )}
    >
      <input
        type="checkbox"
        aria-label={label}
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
        className="peer sr-only"
      />
      <span
        className={`grid ${size === 'l' ? 'size-5' : 'size-4'} shrink-0 place-items-center ${shape === 'round' ? 'rounded-full' : 'rounded-[4px]'} text-on-accent outline-[1.5px] -outline-offset-[1.5px] outline-faint transition-colors peer-checked:bg-accent peer-checked:outline-transparent peer-focus-visible:outline-2 peer-focus-visible:outline-offset-2 peer-focus-visible:outline-accent`}
      >
        {checked && <CheckIcon className="size-3/4" strokeWidth={3.5} />}
      </span>
      {children}
    </label>
  );
}
