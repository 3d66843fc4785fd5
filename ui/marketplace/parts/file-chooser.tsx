import type { ReactNode } from 'react';
import { classes } from '../../kit/classes.ts';

interface FileChooserProps {
  label: string;
  accept: string;
  disabled?: boolean;
  onChoose: (file: File) => void;
  title?: string;
  className?: string;
  children: ReactNode;
}

/** Clicking its children opens the system's file dialog. The same file can be chosen twice in a row. */
export function FileChooser({ label, accept, disabled, onChoose, title, className, children }: FileChooserProps) {
  return (
    <label
      title={title}
      className={classes(
        'relative flex cursor-pointer items-center justify-center rounded-s outline-offset-2 outline-accent transition has-focus-visible:outline-2 has-disabled:cursor-default has-disabled:opacity-45',
        className,
      )}
    >
      <input
        type="file"
        aria-label={label}
        accept={accept}
        disabled={disabled}
        onChange={({ target }) => {
          const file = target.files?.[0];
          target.value = '';
          if (file && !disabled) onChoose(file);
        }}
        className="sr-only"
      />
      {children}
    </label>
  );
}
