import type { ReactNode } from 'react';

interface DialogTitleBarProps {
  title: string;
  /** Stands before the title. */
  icon?: ReactNode;
  /** The controls at the right end, with the close button last. */
  children: ReactNode;
}

/** The title bar of a dialog that holds a whole view; confirmations and forms use `Dialog`. */
export function DialogTitleBar({ title, icon, children }: DialogTitleBarProps) {
  return (
    <header className="flex h-14 shrink-0 items-center gap-2.5 border-b border-line pr-4 pl-6">
      {icon}
      <h2 className="mr-auto truncate text-title font-semibold">{title}</h2>
      {children}
    </header>
  );
}
