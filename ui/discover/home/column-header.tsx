import type { ReactNode } from 'react';

/** The bar above each of the home page's two columns. */
export function ColumnHeader({ icon, title }: { icon: ReactNode; title: string }) {
  return (
    <header className="flex h-13.5 shrink-0 items-center gap-2 border-line border-b px-4 [&>svg]:text-muted">
      {icon}
      <h2 className="text-lead font-semibold">{title}</h2>
    </header>
  );
}
