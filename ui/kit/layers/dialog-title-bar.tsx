import type { ReactNode } from 'react';

interface DialogTitleBarProps {
  title: string;
  /** Stands before the title. */
  icon?: ReactNode;
  /** The controls at its end, the close button last. */
  children: ReactNode;
}

/** The ruled heading of a dialog that holds a whole view; a question or a form takes `Dialog`. */
export function DialogTitleBar({ title, icon, children }: DialogTitleBarProps) {
  return (
    <header className="flex h-14 shrink-0 items-center gap-2.5 border-b border-white/6 pr-4 pl-6">
      {icon}
      <h2 className="mr-auto truncate text-title font-semibold">{title}</h2>
      {children}
    </header>
  );
}
