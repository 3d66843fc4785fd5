/*
 * Renders a controlled search field with an icon and a clear button that appears while there is
 * text. The caller holds the text: typing and clearing both go through `onChange` and come back as
 * `value`. Remaining input attributes reach the `input`, while `className` styles the `search`
 * element around it.
 */
import { type InputHTMLAttributes, type RefObject, useRef } from 'react';
import { classes } from '../classes.ts';
import { CloseIcon, SearchIcon } from '../display/icons.ts';
import { IconButton } from './icon-button.tsx';

interface SearchBoxProps extends Omit<InputHTMLAttributes<HTMLInputElement>, 'onChange' | 'value'> {
  value: string;
  onChange: (value: string) => void;
  /** The accessible name of the clear button; false for none. */
  clearLabel?: string | false;
  ref?: RefObject<HTMLInputElement | null>;
}

/** `<SearchBox placeholder="搜索消息" value={query} onChange={setQuery} />` */
export function SearchBox({ value, onChange, clearLabel = '清空', className, ref, ...input }: SearchBoxProps) {
  const ownRef = useRef<HTMLInputElement>(null);
  // The clear button needs the element too, so an own ref stands in when the caller passes none.
  const field = ref ?? ownRef;
  return (
    <search
      className={classes(
        'flex h-8 items-center gap-2 rounded-full bg-window pr-1 pl-3 text-note outline outline-transparent transition-[outline-color] focus-within:outline-accent',
        className,
      )}
    >
      <SearchIcon className="size-4 text-faint" />
      <input
        {...input}
        ref={field}
        value={value}
        aria-label={input['aria-label'] ?? input.placeholder}
        onChange={(event) => onChange(event.target.value)}
        className="h-full min-w-0 grow outline-none"
      />
      {value && clearLabel && (
        <IconButton
          label={clearLabel}
          tip={false}
          onClick={() => {
            onChange('');
            // Emptying the value removes the clear button that was just pressed, so focus moves to
            // the field.
            field.current?.focus();
          }}
          size="s"
          round
        >
          <CloseIcon />
        </IconButton>
      )}
    </search>
  );
}
