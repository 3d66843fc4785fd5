import { type ComponentType, Fragment, type ReactNode } from 'react';
import { CrashNotice } from '../kit/display/crash-notice.tsx';
import { ErrorBoundary } from '../kit/error-boundary.tsx';
import { WindowButtons } from '../service/window/window-buttons.tsx';

interface PageBoundaryProps {
  path: string;
  /** Stands around the notice, where the window's own bar may be what broke. */
  frame?: ComponentType<{ children: ReactNode }>;
  children: ReactNode;
}

/** A page that breaks leaves the window usable around it. */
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

/** The least that a window without a system frame needs to be moved and closed. */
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
