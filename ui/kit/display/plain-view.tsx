import { Wordmark } from './wordmark.tsx';

/** A part of a page that has nothing in it yet: its title in a quiet room. */
export function PlainView({ title }: { title?: string }) {
  return (
    <section className="grid h-full place-content-center justify-items-center gap-4 text-muted">
      <Wordmark className="w-40 text-text opacity-15" />
      {title}
    </section>
  );
}
