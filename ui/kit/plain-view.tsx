/** A part of a page with a title and nothing in it yet. */
export function PlainView({ title }: { title: string }) {
  return <section className="grid h-full place-items-center text-muted">{title}</section>;
}
