import type { ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import { Dialog } from './dialog.tsx';

export interface ConfirmDialogProps {
  open: boolean;
  onClose: () => void;
  /** The button is busy while the returned promise is pending; the caller closes the dialog. */
  onConfirm: () => unknown;
  title: string;
  subtitle?: string;
  content: ReactNode;
  confirmText?: string;
  cancelText?: string;
  showCancel?: boolean;
  closeOnOverlay?: boolean;
  confirmVariant?: 'danger' | 'primary';
  /** A width other than 480 px. */
  dialogClassName?: string;
}

/** Asks for confirmation before deleting, leaving, stopping or switching something. */
export function ConfirmDialog({
  open,
  onClose,
  onConfirm,
  title,
  subtitle,
  content,
  confirmText = '确认',
  cancelText = '取消',
  showCancel = true,
  closeOnOverlay = false,
  confirmVariant = 'danger',
  dialogClassName,
}: ConfirmDialogProps) {
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={title}
      subtitle={subtitle}
      closeOnBackdrop={closeOnOverlay}
      closeOnEscape={false}
      width={dialogClassName ? undefined : 480}
      className={dialogClassName}
      footer={
        <>
          {showCancel && <Button onClick={onClose}>{cancelText}</Button>}
          <Button look={confirmVariant} onClick={() => onConfirm()} className={showCancel ? '' : 'grow'}>
            {confirmText}
          </Button>
        </>
      }
    >
      {typeof content === 'string' ? <p className="wrap-anywhere text-muted">{content}</p> : content}
    </Dialog>
  );
}
