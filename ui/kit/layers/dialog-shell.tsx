/*
 * Renders a modal panel into `body` above a dimming backdrop, and keeps it rendered for a fade
 * after it closes. `DialogShell` turns `open` into a list of one item or none for `useLeaving`,
 * and draws one `Shell` per item it gets back. `leaving` then steers the exit: the panel goes off
 * the layer stack, the backdrop turns inert, and the children are told through `DialogShown`.
 */
import { type CSSProperties, type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { classes } from '../classes.ts';
import { CrashNotice } from '../display/crash-notice.tsx';
import { ErrorBoundary } from '../error-boundary.tsx';
import { Backdrop } from './backdrop.tsx';
import { useLayer } from './layer.ts';
import { useLeaving } from './leaving.ts';
import { DialogShown } from './opening.tsx';

export interface DialogShellProps {
  /** Omit if the dialog is mounted only while open; when given, closing is animated too. */
  open?: boolean;
  onClose: () => void;
  /** The accessible name. */
  label: string;
  /** The id for `aria-describedby`. */
  describedBy?: string;
  children: ReactNode;
  width?: number;
  height?: number;
  closeOnBackdrop?: boolean;
  closeOnEscape?: boolean;
  /** The duration of the fade in and out. */
  fadeMs?: number;
  className?: string;
  /**
   * Spread after `width` and `height`, so a size given here wins over them.
   */
  style?: CSSProperties;
  backdropClassName?: string;
}

/** The base of every dialog; use it directly for a custom layout. `Dialog` adds the usual heading and buttons. */
export function DialogShell({ open = true, fadeMs = 150, ...shell }: DialogShellProps) {
  return useLeaving(open ? [{ id: 'dialog', shell }] : [], fadeMs).map(({ item, leaving }) => (
    <Shell key={item.id} {...item.shell} fadeMs={fadeMs} leaving={leaving} />
  ));
}

/**
 * Separate from `DialogShell`, which may stay mounted while closed: `useLayer` reads the focused
 * element during its first render, so it has to mount together with the dialog.
 */
function Shell({
  onClose,
  label,
  describedBy,
  children,
  width,
  height,
  closeOnBackdrop = true,
  closeOnEscape = true,
  className,
  style,
  backdropClassName,
  fadeMs,
  leaving,
}: Omit<DialogShellProps, 'open'> & { leaving: boolean }) {
  const panel = useRef<HTMLDivElement>(null);
  // Without `onEscape` the layer still takes the key as the top of the stack, so Escape doesn't
  // fall through to a dialog below. Outside presses aren't handled here, because the backdrop
  // covers the window and receives them.
  useLayer(panel, { active: !leaving, onEscape: closeOnEscape ? onClose : undefined });
  return createPortal(
    <Backdrop
      onClose={closeOnBackdrop ? onClose : undefined}
      ignoreDoubleClick
      inert={leaving}
      style={{ transitionDuration: `${fadeMs}ms` }}
      className={classes(
        `fixed inset-0 z-50 grid place-items-center bg-black/60 transition-opacity starting:opacity-0 ${leaving ? 'opacity-0' : ''}`,
        backdropClassName,
      )}
    >
      <div
        ref={panel}
        role="dialog"
        aria-modal="true"
        aria-label={label}
        aria-describedby={describedBy}
        tabIndex={-1}
        style={{ width, height, ...style }}
        className={classes(
          `flex max-h-[calc(100vh-32px)] max-w-[calc(100vw-32px)] flex-col overflow-hidden rounded-l bg-raised shadow-float outline-none transition-[scale] duration-150 [app-region:no-drag] starting:scale-95 ${leaving ? 'scale-95' : ''}`,
          className,
        )}
      >
        <ErrorBoundary fallback={(retry) => <CrashNotice onRetry={retry} onClose={onClose} />}>
          <DialogShown value={!leaving}>{children}</DialogShown>
        </ErrorBoundary>
      </div>
    </Backdrop>,
    document.body,
  );
}
