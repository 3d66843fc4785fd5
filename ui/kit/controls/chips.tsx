/*
 * Draws a group of filter chips, one value of which is current. The group compares each chip with
 * the caller's `value` and reports presses through `onChange`; a chip holds no state, so other
 * rows can combine several.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

interface ChipsProps<Value extends string> {
  /**
   * The values are also the React keys, so they must be unique within the group.
   */
  chips: readonly { value: Value; label: ReactNode }[];
  value: Value;
  /**
   * A press on the current chip reports its value again; it doesn't clear the choice.
   */
  onChange: (value: Value) => void;
  /** The group's accessible name. */
  label: string;
  className?: string;
}

/** One of several filters: `<Chips label="游戏" chips={games} value={game} onChange={setGame} />` */
export function Chips<Value extends string>({ chips, value, onChange, label, className }: ChipsProps<Value>) {
  return (
    <fieldset aria-label={label} className={classes('flex flex-wrap gap-2', className)}>
      {chips.map((chip) => (
        <Chip key={chip.value} pressed={chip.value === value} onClick={() => onChange(chip.value)}>
          {chip.label}
        </Chip>
      ))}
    </fieldset>
  );
}

/** A single chip, for rows that allow multiple selection. */
export function Chip({ pressed, onClick, children }: { pressed: boolean; onClick: () => void; children: ReactNode }) {
  // `aria-pressed` both announces the state and selects the pressed colours.
  return (
    <button
      type="button"
      aria-pressed={pressed}
      onClick={onClick}
      className="inline-flex h-7.5 items-center gap-1.5 rounded-full bg-white/5 px-3.5 text-note whitespace-nowrap text-muted transition-colors hover:bg-white/9 hover:text-text aria-pressed:bg-text aria-pressed:font-medium aria-pressed:text-window"
    >
      {children}
    </button>
  );
}
