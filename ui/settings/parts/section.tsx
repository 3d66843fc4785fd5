import type { ReactNode } from 'react';

/** A group of settings, separated from the previous group by a line. */
export function Section({ title, aside, children }: { title?: string; aside?: ReactNode; children: ReactNode }) {
  return (
    <section className="border-line not-first-of-type:mt-5 not-first-of-type:border-t not-first-of-type:pt-5">
      {title && (
        <div className="mb-1 flex items-center gap-2">
          <h4 className="text-note font-medium text-faint">{title}</h4>
          {aside}
        </div>
      )}
      {children}
    </section>
  );
}
