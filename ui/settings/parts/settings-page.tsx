import type { ReactNode } from 'react';

/**
 * The scrolling column of a tab. The scroll bar is part of its right margin and starts below the frame's rounded corner;
 * the bottom padding lets the last row scroll clear of the unsaved-changes bar.
 */
export function SettingsPage({ title, icon, children }: { title: string; icon: ReactNode; children: ReactNode }) {
  return (
    <div className="h-full overflow-y-auto [scrollbar-gutter:stable] [&::-webkit-scrollbar-track]:mt-2.5">
      <div className="@container relative p-5 pr-3 pb-32 min-[900px]:p-7.5 min-[900px]:pr-5.5 min-[900px]:pb-32">
        <h3 className="mb-5 flex items-center gap-2 text-title font-semibold [&>svg]:text-muted">
          {icon}
          {title}
        </h3>
        {children}
      </div>
    </div>
  );
}
