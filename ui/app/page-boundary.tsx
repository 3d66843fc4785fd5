import { type ComponentType, Fragment, type ReactNode } from 'react';
import { CrashNotice } from '../kit/display/crash-notice.tsx';
import { ErrorBoundary } from '../kit/error-boundary.tsx';
import { WindowButtons } from '../service/window/window-buttons.tsx';

interface PageBoundaryProps {
  path: string;
  /** Wraps the crash notice, for when the window's own title bar may have crashed. */
  frame?: ComponentType<{ children: ReactNode }>;
  children: ReactNode;
}

/** An error boundary that keeps the window usable when a page crashes. */
export function PageBoundary({ path, frame: Frame = Fragment, children }: PageBoundaryProps) {
  const notice = (retry: () => void) => (
    <Frame>
      <CrashNotice onRetry={retry} />
    </Frame>
  );
  return (
    <ErrorBoundary resetKey={path} fallback={notice}>
      {children}
    </ErrorBoundary>
  );
}

/** The minimal title bar that a frameless window needs to be moved and closed. */
export function WindowFrame({ children }: { children: ReactNode }) {
  return (
    <div className="flex h-full flex-col bg-window">
      <header className="flex h-12 shrink-0 items-center justify-end px-3 [app-region:drag]">
        <WindowButtons />
      </header>
      <div className="min-h-0 grow">{children}</div>
    </div>
  );
}
