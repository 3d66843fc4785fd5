/** The parts that the rows of the account tab are made of. */
import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Field, type FieldProps } from '../../kit/controls/field.tsx';
import type { CodeTarget, VerificationCodes } from './use-verification-codes.ts';

/** A row's view of the tab's panel state: only one panel is open at a time. */
export interface PanelState {
  open: boolean;
  toggle: () => void;
  /**
   * Closes this row's panel but leaves another row's open one alone, so a row may call it after
   * waiting for a request.
   */
  close: () => void;
}

interface AccountRowProps {
  title: string;
  icon: ReactNode;
  value: string;
  highlighted?: boolean;
  /** The button that opens and closes the panel; without it there is no panel. */
  action?: string;
  /**
   * The row can only show and toggle the panel. Closing it after a cancel or a success is left to
   * the form that is passed as children.
   */
  panel: Pick<PanelState, 'open' | 'toggle'>;
  children: ReactNode;
}

/**
 * The children are mounted only while the panel is open. Text that should survive closing must
 * therefore be state of the component that renders this row, not of the fields inside. Mounting
 * anew also makes autoFocus work at each opening.
 */
export function AccountRow({ title, icon, value, highlighted, action, panel, children }: AccountRowProps) {
  return (
    <fieldset aria-label={title} className="min-w-0">
      <div className="flex h-12 items-center gap-3 [&>svg]:size-4.5 [:where(&)>svg]:text-muted">
        {icon}
        <span className="grow font-medium">{title}</span>
        <span className={`tabular-nums ${highlighted ? 'text-success' : 'text-muted'}`}>{value}</span>
        {action && (
          <Button size="s" aria-expanded={panel.open} onClick={panel.toggle} className="w-16 px-0">
            {action}
          </Button>
        )}
      </div>
      {action && panel.open && children}
    </fieldset>
  );
}

interface PanelFormProps {
  onSubmit: () => void;
  onCancel: () => void;
  onBack?: () => void;
  submitText: string;
  busy?: boolean;
  children: ReactNode;
}

export function PanelForm({ onSubmit, onCancel, onBack, submitText, busy, children }: PanelFormProps) {
  return (
    <form
      autoComplete="off"
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load a new page.
        event.preventDefault();
        // A submit event that arrives while a request is running is dropped, so it cannot start a
        // second one.
        if (!busy) onSubmit();
      }}
      className="mb-3 grid grid-cols-1 gap-4 rounded-m bg-raised p-5"
    >
      {children}
      <div className="flex justify-end gap-2">
        <Button look="ghost" onClick={onCancel} className="h-9.5">
          取消
        </Button>
        {onBack && (
          <Button look="ghost" onClick={onBack} className="h-9.5">
            上一步
          </Button>
        )}
        <Button look="primary" type="submit" busy={busy} ignoreDoubleClick className="h-9.5 min-w-23">
          {submitText}
        </Button>
      </div>
    </form>
  );
}

export function LabeledInput(field: FieldProps) {
  return <Field {...field} boxClassName="h-10.5" />;
}

interface CodeInputProps extends FieldProps {
  codes: VerificationCodes;
  /**
   * Picks the countdown to show. While a code is being sent for one target, the buttons of the
   * other targets are disabled too, but just the matching one says that it is sending.
   */
  target: CodeTarget;
  /**
   * The result is ignored, so a function that returns a promise fits too.
   */
  onSend: () => unknown;
}

/** The field for an SMS code, with the button that sends one. */
export function CodeInput({ codes, target, onSend, onChange, ...field }: CodeInputProps) {
  const seconds = codes.seconds[target];
  // With 42 seconds left the button reads "42s 后重发" and is disabled; at 0 it offers to send a
  // code.
  const idleText = seconds > 0 ? `${seconds}s 后重发` : '发送验证码';
  return (
    <LabeledInput
      {...field}
      inputMode="numeric"
      onChange={(text) => onChange(text.trim())}
      end={
        <button
          type="button"
          disabled={codes.sending !== undefined || seconds > 0}
          onClick={onSend}
          className="h-8 shrink-0 text-note text-accent tabular-nums disabled:text-faint"
        >
          {codes.sending === target ? '发送中' : idleText}
        </button>
      }
    />
  );
}
