import { useId } from 'react';
import { Button } from '../controls/button.tsx';
import { Dialog, type DialogProps } from './dialog.tsx';

interface FormDialogProps extends Omit<DialogProps, 'footer'> {
  /** Called by the button or by Enter in a field, unless the form is `busy` or `canSubmit` is false. */
  onSubmit: () => void;
  submitText: string;
  canSubmit?: boolean;
  busy?: boolean;
  cancelDisabled?: boolean;
}

/** A dialog with a form, "取消" and a submit button. */
export function FormDialog({
  onSubmit,
  submitText,
  canSubmit = true,
  busy,
  cancelDisabled,
  children,
  ...dialog
}: FormDialogProps) {
  const id = useId();
  return (
    <Dialog
      {...dialog}
      footer={
        <>
          <Button disabled={cancelDisabled} onClick={dialog.onClose}>
            取消
          </Button>
          <Button look="primary" type="submit" form={id} busy={busy} disabled={!canSubmit}>
            {submitText}
          </Button>
        </>
      }
    >
      <form
        id={id}
        className="grid grid-cols-1 gap-4 pt-1"
        onSubmit={(event) => {
          event.preventDefault();
          if (canSubmit && !busy) onSubmit();
        }}
      >
        {children}
      </form>
    </Dialog>
  );
}
