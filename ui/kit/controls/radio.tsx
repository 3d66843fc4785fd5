/*
 * Draws a radio button as a label around a native input that is hidden visually but still handles
 * keys, grouping and form validation. The visible circle is a `span` styled through `peer-*`
 * classes, so it must stay after the input among its siblings. The choice lives with the caller:
 * `checked` comes in and `onSelect` reports out.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

interface RadioProps {
  /** The radio group's name. */
  name: string;
  checked: boolean;
  /**
   * Pressing a radio that is already chosen changes nothing, so this isn't called again.
   */
  onSelect: () => void;
  children: ReactNode;
  disabled?: boolean;
  /** The form can't be submitted without a choice. */
  required?: boolean;
  /** Drawn as a box that lights up when chosen. */
  card?: boolean;
  className?: string;
}

/**
 * The highlight follows the inner input through `has-checked`, and the hover colour is limited to
 * cards not chosen.
 */
const CARD =
  'gap-3 rounded-m bg-white/5 p-3.5 inset-ring-accent transition-colors not-has-checked:hover:bg-white/9 has-checked:bg-accent-soft has-checked:inset-ring';

/** `<Radio name="close" checked={choice === 'quit'} onSelect={() => setChoice('quit')}>退出程序</Radio>` */
export function Radio({ name, checked, onSelect, children, disabled, required, card, className }: RadioProps) {
  return (
    <label
      className={classes(
        `relative inline-flex min-h-6 cursor-pointer items-center has-disabled:cursor-default has-disabled:opacity-45 ${card ? CARD : 'gap-2'}`,
        className,
      )}
    >
      <input
        type="radio"
        name={name}
        checked={checked}
        disabled={disabled}
        required={required}
        onChange={onSelect}
        className="peer sr-only"
      />
      <span className="size-4 shrink-0 rounded-full border-[1.5px] border-faint transition-[border] forced-color-adjust-auto peer-checked:border-5 peer-checked:border-accent peer-focus-visible:outline-2 peer-focus-visible:outline-offset-2 peer-focus-visible:outline-accent" />
      {children}
    </label>
  );
}
