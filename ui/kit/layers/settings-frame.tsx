import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { CloseButton } from '../controls/close-button.tsx';
import { CrashNotice } from '../display/crash-notice.tsx';
import { ErrorBoundary } from '../error-boundary.tsx';
import { stopBubbling, useLayer } from './layer.ts';
import { useLeaving } from './leaving.ts';
import { DialogShown } from './opening.tsx';

const layouts = {
  full: {
    // Beside a centred frame, each column's ground continues to the window's edge.
    ground: 'bg-linear-to-r from-panel from-50% to-page to-50% ease-out',
    frame: 'mx-auto max-w-350',
    nav: 'w-60',
    close: 'top-7.5 right-6',
  },
  centred: {
    ground: 'bg-rail px-4 pt-4 ease-[cubic-bezier(0.32,0.72,0,1)]',
    frame: 'mx-auto max-w-275 rounded-t-l',
    nav: 'w-55 rounded-tl-l min-[960px]:w-64',
    close: 'top-4.5 right-5 min-[900px]:top-7 min-[1240px]:-right-12.75',
  },
};

interface SettingsFrameProps {
  open: boolean;
  onClose: () => void;
  /** The sidebar's heading and the dialog's accessible name. */
  title: string;
  icon?: ReactNode;
  closeLabel?: string;
  /** "full" has one column's ground on each side of at most 1400 px; "centred" is a frame of at most 1100 px. */
  layout?: keyof typeof layouts;
  /** Also blocks presses on the title bar, with a transparent layer. */
  coversTitleBar?: boolean;
  /** The sidebar's entries, as `Row`s. */
  nav: ReactNode;
  /** The tab that `children` shows; changing it resets the error boundary. */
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
  icon,
  closeLabel = '关闭',
  layout = 'full',
  coversTitleBar,
  nav,
  tab,
  children,
  leaving,
}: Omit<SettingsFrameProps, 'open'> & { leaving: boolean }) {
  const panel = useRef<HTMLDivElement>(null);
  useLayer(panel, { active: !leaving });
  const look = layouts[layout];
  return createPortal(
    <div role="none" inert={leaving} {...stopBubbling}>
      {coversTitleBar && <div className="fixed inset-0 z-50 [app-region:no-drag]" />}
      <div
        ref={panel}
        role="dialog"
        aria-modal="true"
        aria-label={title}
        tabIndex={-1}
        className={`fixed inset-x-0 top-12 bottom-0 z-50 outline-none transition-[translate] duration-300 [app-region:no-drag] starting:translate-y-full ${look.ground} ${leaving ? 'translate-y-full' : ''}`}
      >
        <div className={`relative flex h-full bg-page ${look.frame}`}>
          <nav
            aria-label={title}
            className={`flex shrink-0 flex-col gap-0.5 overflow-y-auto bg-panel px-4 py-8 ${look.nav}`}
          >
            <h2 className="mb-2 flex items-center gap-2 px-2.5 text-hint font-medium text-faint [&>svg]:size-4.5">
              {icon}
              {title}
            </h2>
            {nav}
          </nav>
          <div className="relative min-w-0 grow">
            <ErrorBoundary resetKey={tab} fallback={(retry) => <CrashNotice onRetry={retry} onClose={onClose} />}>
              <DialogShown value={!leaving}>{children}</DialogShown>
            </ErrorBoundary>
            <CloseButton
              label={closeLabel}
              title="关闭"
              look="filled"
              round
              onClick={onClose}
              className={`absolute ${look.close}`}
            />
          </div>
        </div>
      </div>
    </div>,
    document.body,
  );
}
