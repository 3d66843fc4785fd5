import type { ReactNode } from 'react';

/** The position of a tab's floating unsaved-changes bar. */
export const BAR_PLACE = 'absolute right-20 bottom-6 left-10 max-w-260';

/** A tab's heading above its content, which gets the rest of the height. */
export function TabPage({ title, subtitle, children }: { title: string; subtitle?: ReactNode; children: ReactNode }) {
  return (
    <section className="flex h-full max-w-290 flex-col pt-8 pr-20 pl-10">
      <header className="mb-5">
        <h3 className="text-title font-semibold">{title}</h3>
        {subtitle && <p className="mt-0.5 text-note text-muted">{subtitle}</p>}
      </header>
      {children}
    </section>
  );
}

/** A confirmation text with a name in it: `<Naming before="确定要删除" name={name} after="分组吗？" />` */
export function Naming({ before, name, after }: { before: string; name?: string; after: string }) {
  return (
    <p className="wrap-anywhere text-muted">
      {before}
      <strong className="font-medium text-text">「{name}」</strong>
      {after}
    </p>
  );
}
