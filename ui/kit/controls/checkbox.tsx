import type { ReactNode } from 'react';
import { CheckIcon } from '../display/icons.ts';

export interface CheckboxProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  children?: ReactNode;
  /** Its name, when no text stands beside it. */
  label?: string;
  disabled?: boolean;
  shape?: 'round' | 'square';
  className?: string;
}

/** `<Checkbox checked={remember} onChange={setRemember}>不再提示</Checkbox>` */
export function Checkbox({
  checked,
  onChange,
  children,
  label,
  disabled,
  shape = 'round',
  className = '',
}: CheckboxProps) {
  return (
    <label
      className={`inline-flex cursor-pointer items-center gap-2 text-note text-muted has-disabled:cursor-default has-disabled:opacity-45 ${className}`}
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
        className={`grid size-4 shrink-0 place-items-center ${shape === 'round' ? 'rounded-full' : 'rounded-[4px]'} text-transparent outline-[1.5px] -outline-offset-[1.5px] outline-faint transition-colors peer-checked:bg-accent peer-checked:text-on-accent peer-checked:outline-transparent peer-focus-visible:outline-2 peer-focus-visible:outline-offset-2 peer-focus-visible:outline-accent`}
      >
        <CheckIcon className="size-3" strokeWidth={3.5} />
      </span>
      {children}
    </label>
  );
}
