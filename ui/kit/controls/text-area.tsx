/*
 * Wraps a controlled multi-line field in a label and error frame, with a variant that counts
 * characters. `Labelled` hands its attributes to the render function, and the caller's own are
 * spread after them, so they win on a clash.
 */
import type { Ref, TextareaHTMLAttributes } from 'react';
import { Labelled, type LabelledProps } from './labelled.tsx';

export interface TextAreaProps
  extends LabelledProps,
    Omit<TextareaHTMLAttributes<HTMLTextAreaElement>, 'onChange' | 'value'> {
  value: string;
  onChange: (value: string) => void;
  ref?: Ref<HTMLTextAreaElement>;
}

/** Grows with its text from `rows` lines to ten. */
export function TextArea({ label, aside, error, className, value, onChange, rows = 3, ...area }: TextAreaProps) {
  // The 18px in both heights is the vertical padding, twice 9px: three rows give `3lh + 18px`.
  // Above ten rows the minimum height wins over the maximum.
  return (
    <Labelled label={label} aside={aside} error={error} className={className}>
      {(control) => (
        <textarea
          {...control}
          {...area}
          rows={rows}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          style={{ minHeight: `calc(${rows}lh + 18px)` }}
          className={`field-sizing-content block max-h-[calc(10lh+18px)] w-full resize-none rounded-s bg-window px-3 py-2.25 outline transition-[outline-color] focus:outline-2 disabled:opacity-45 ${
            error ? 'outline-2 outline-danger' : 'outline-line focus:outline-accent'
          }`}
        />
      )}
    </Labelled>
  );
}

/** A text area with its length and limit below it. */
export function CountedTextArea({ limit, ...area }: TextAreaProps & { limit: number }) {
  // The limit is displayed, not enforced. Length counts UTF-16 units, so one emoji may add two.
  return (
    <div>
      <TextArea {...area} />
      <p className="mt-1 text-right text-hint text-faint tabular-nums">
        {area.value.length}/{limit}
      </p>
    </div>
  );
}
