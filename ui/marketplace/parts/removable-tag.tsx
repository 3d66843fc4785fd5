import type { ReactNode } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CloseIcon } from '../../kit/display/icons.ts';

interface RemovableTagProps {
  children: ReactNode;
  /** The remove button; hidden if omitted. */
  remove?: { label: string; title?: string; disabled?: boolean; onClick: () => void };
}

/** A chosen game or service. Highlighted while it contains an `aria-pressed` button. */
export function RemovableTag({ children, remove }: RemovableTagProps) {
  return (
    <span className="inline-flex h-9 max-w-full items-center gap-2 rounded-s bg-hover px-2.5 text-note -outline-offset-1 outline-accent has-aria-pressed:bg-accent-soft has-aria-pressed:outline">
      {children}
      {remove && (
        // Ignores double clicks: the next tag moves under the pointer.
        <IconButton {...remove} size="s" tip={false} ignoreDoubleClick className="-mx-1">
          <CloseIcon />
        </IconButton>
      )}
    </span>
  );
}
