import type { ReactNode } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';

interface SidePanelProps {
  title: string;
  icon: ReactNode;
  count?: number;
  /** Sets the panel's width and entry animation. */
  className: string;
  onClose: () => void;
  children: ReactNode;
}

/** A column that lies over the right edge of a voice view's main area. */
export function SidePanel({ title, icon, count, className, onClose, children }: SidePanelProps) {
  return (
    <section
      aria-label={title}
      className={`absolute inset-y-0 right-0 flex max-w-full flex-col border-l border-line shadow-float ${className}`}
    >
      <div className="flex h-12 shrink-0 items-center gap-2 pr-3 pl-5 [&>svg]:size-4.5 [&>svg]:text-faint">
        {icon}
        <h2 className="text-lead font-semibold">{title}</h2>
        <span className="grow text-note text-faint tabular-nums">{count}</span>
        <CloseButton label={`关闭${title}`} onClick={onClose} />
      </div>
      {children}
    </section>
  );
}
