import type { ReactNode } from 'react';

/** A setting with its explanation, and its control at the right: `<SettingRow title="…"><Switch … /></SettingRow>` */
export function SettingRow({
  title,
  description,
  children,
}: {
  title: string;
  description?: ReactNode;
  children: ReactNode;
}) {
  return (
    <div className="flex items-center justify-between gap-6 py-3">
      <div className="min-w-0">
        <p className="font-medium wrap-anywhere">{title}</p>
        {description && <div className="mt-0.5 text-note text-muted">{description}</div>}
      </div>
      {children}
    </div>
  );
}
