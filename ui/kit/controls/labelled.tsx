import { type ReactNode, useId } from 'react';

export interface LabelledProps {
  label?: ReactNode;
  /** Shown to the right of the label: a counter, a short note. */
  aside?: ReactNode;
  /** The validation error, shown below the input. */
  error?: ReactNode;
  className?: string;
}

/** The attributes that link an input to its label and its error. */
export interface ControlProps {
  id?: string;
  'aria-invalid'?: boolean;
  'aria-describedby'?: string;
}

/** The label above an input and its error below: `<Labelled label="关联游戏">{(control) => <Select {...control} … />}</Labelled>` */
export function Labelled({
  label,
  aside,
  error,
  className = '',
  children,
}: LabelledProps & { children: (control: ControlProps) => ReactNode }) {
  const id = useId();
  return (
    <div className={className}>
      {(label || aside) && (
        <div className="mb-1.5 flex justify-between gap-3 text-note text-muted">
          <label htmlFor={id}>{label}</label>
          <span className="text-faint tabular-nums">{aside}</span>
        </div>
      )}
      {children({ id, 'aria-invalid': Boolean(error), 'aria-describedby': error ? `${id}-error` : undefined })}
      {error && (
        <p id={`${id}-error`} role="alert" className="mt-1 text-hint text-danger-text">
          {error}
        </p>
      )}
    </div>
  );
}

/** `<Field label={<RequiredLabel>房间名称</RequiredLabel>} aria-required … />` */
export function RequiredLabel({ children }: { children: ReactNode }) {
  return (
    <>
      {children}
      <span aria-hidden="true" className="ml-1 text-danger-text">
        *
      </span>
    </>
  );
}
