/*
 * Frames a titled row of fixed height, so that boxes side by side line up.
 */
import type { ReactNode } from 'react';

export function InfoBox({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="rounded-m bg-raised py-2.5 pr-3 pl-4">
      <h3 className="text-note text-muted">{title}</h3>
      <div className="mt-0.5 flex h-10 items-center gap-2">{children}</div>
    </section>
  );
}
