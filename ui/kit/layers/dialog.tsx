import { type ReactNode, useId } from 'react';
import { CloseButton } from '../controls/close-button.tsx';
import { DialogShell, type DialogShellProps } from './dialog-shell.tsx';

export interface DialogProps extends Omit<DialogShellProps, 'label' | 'describedBy'> {
  title: string;
  subtitle?: string;
  /** The buttons, with the primary one last. */
  footer?: ReactNode;
  /** The accessible name of the close button. */
  closeLabel?: string;
  /** Shown before the title. */
  icon?: ReactNode;
  /** Gives the close button the initial focus. */
  focusClose?: boolean;
}

/** `<Dialog open={open} onClose={close} title="创建房间" footer={<Button look="primary">创建</Button>}>…</Dialog>` */
export function Dialog({
  title,
  subtitle,
  footer,
  closeLabel = '关闭',
  icon,
  focusClose,
  children,
  width = 480,
  ...shell
}: DialogProps) {
  const subtitleId = useId();
  return (
    <DialogShell {...shell} width={width} label={title} describedBy={subtitle && subtitleId}>
      <header className="flex items-start gap-4 px-6 pt-5.5">
        <div className="min-w-0 grow">
          <h2 className="flex items-center gap-2 text-title font-semibold wrap-anywhere [&>svg]:text-accent">
            {icon}
            <span className="line-clamp-2">{title}</span>
          </h2>
          {subtitle && (
            // Clamped, like the title: a text by another user must not push the buttons out of the window.
            <p id={subtitleId} className="mt-0.5 line-clamp-3 text-note wrap-anywhere text-muted">
              {subtitle}
            </p>
          )}
        </div>
        <CloseButton label={closeLabel} autoFocus={focusClose} onClick={shell.onClose} className="-mt-0.5 -mr-2" />
      </header>
      <div
        className={`min-h-0 grow overflow-y-auto px-6 pb-6 fade-ends ${subtitle ? 'pt-4 [--fade-top:12px]' : 'pt-2'}`}
      >
        {children}
      </div>
      {footer && <footer className="flex justify-end gap-2.5 px-6 pb-6">{footer}</footer>}
    </DialogShell>
  );
}
