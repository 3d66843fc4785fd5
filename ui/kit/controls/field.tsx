import type { InputHTMLAttributes, ReactNode, Ref } from 'react';
import { classes } from '../classes.ts';
import { Labelled, type LabelledProps } from './labelled.tsx';

export interface FieldProps extends LabelledProps, Omit<InputHTMLAttributes<HTMLInputElement>, 'onChange' | 'value'> {
  value: string;
  onChange: (value: string) => void;
  /** Rendered inside the field, before the text. */
  start?: ReactNode;
  /** Rendered inside the field, after the text: a button, a unit. */
  end?: ReactNode;
  /** Classes for the box around the input, such as another height. */
  boxClassName?: string;
  ref?: Ref<HTMLInputElement>;
}

/** `<Field label="服务器名称" value={name} onChange={setName} error={taken && '名称已被使用'} />` */
export function Field({
  label,
  aside,
  error,
  className,
  boxClassName,
  value,
  onChange,
  start,
  end,
  ...input
}: FieldProps) {
  return (
    <Labelled label={label} aside={aside} error={error} className={className}>
      {(control) => (
        <div
          className={classes(
            `flex h-10 items-center gap-2 rounded-s bg-window px-3 outline transition-[outline-color] focus-within:outline-2 has-[input:disabled]:opacity-45 [&>svg]:size-4 [&>svg]:text-faint ${
              error ? 'outline-2 outline-danger' : 'outline-line focus-within:outline-accent'
            }`,
            boxClassName,
          )}
        >
          {start}
          <input
            // The wheel would change a focused number, such as a price, instead of scrolling the page.
            onWheel={input.type === 'number' ? ({ currentTarget }) => currentTarget.blur() : undefined}
            {...control}
            {...input}
            value={value}
            onChange={(event) => onChange(event.target.value)}
            className="h-full min-w-0 grow outline-none"
          />
          {end}
        </div>
      )}
    </Labelled>
  );
}
