import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { IconButton } from '../controls/icon-button.tsx';
import { CrashNotice } from '../display/crash-notice.tsx';
import { CloseIcon } from '../display/icons.ts';
import { ErrorBoundary } from '../error-boundary.tsx';
import { useLayer } from './layer.ts';
import { useLeaving } from './leaving.ts';

export interface SettingsFrameProps {
  open: boolean;
  onClose: () => void;
  /** Heads the column, and names the dialog. */
  title: string;
  /** The column's entries, as `Row`s. */
  nav: ReactNode;
  /** The tab that `children` shows: a fault in one tab ends with it. */
  tab: string;
  children: ReactNode;
}

/** Settings that fill the window below its title bar. Escape doesn't close them: that would drop unsaved edits. */
export function SettingsFrame({ open, ...frame }: SettingsFrameProps) {
  return useLeaving(open ? [{ id: 'frame', frame }] : [], 300).map(({ item, leaving }) => (
    <Frame key={item.id} {...item.frame} leaving={leaving} />
  ));
}

function Frame({
  onClose,
  title,
  nav,
  tab,
  children,
  leaving,
}: Omit<SettingsFrameProps, 'open'> & { leaving: boolean }) {
  const panel = useRef<HTMLDivElement>(null);
  useLayer(panel, { active: !leaving });
  return createPortal(
    <div
      ref={panel}
      role="dialog"
      aria-modal="true"
      aria-label={title}
      tabIndex={-1}
      inert={leaving}
      className={`fixed inset-x-0 top-12 bottom-0 z-50 flex bg-page outline-none transition-[translate] duration-300 ease-out [app-region:no-drag] starting:translate-y-full ${leaving ? 'translate-y-full' : ''}`}
    >
      <nav aria-label={title} className="flex w-60 shrink-0 flex-col gap-0.5 overflow-y-auto bg-panel px-4 py-8">
        <h2 className="mb-2 px-2.5 text-hint font-medium text-faint">{title}</h2>
        {nav}
      </nav>
      <div className="relative min-w-0 grow">
        <ErrorBoundary resetKey={tab} fallback={(retry) => <CrashNotice onRetry={retry} onClose={onClose} />}>
          {children}
        </ErrorBoundary>
        <IconButton label="关闭" look="filled" round tip={false} onClick={onClose} className="absolute top-7.5 right-6">
          <CloseIcon />
        </IconButton>
      </div>
    </div>,
    document.body,
  );
}
