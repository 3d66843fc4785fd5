/*
 * Asks whether closing should hide the window to the tray or quit, and hands the answer with the
 * "remember" flag to the caller. The answer is held in an inner component that is mounted only
 * while the dialog is open, so each opening starts again from the defaults. The button and the
 * Enter key both confirm through onConfirm, which doesn't close anything here: the caller has to
 * turn open off.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';

export type CloseChoice = 'tray' | 'quit';

const CHOICES = [
  { value: 'tray', label: '最小化到系统托盘', description: 'ZOVO 将继续在后台运行，并保留消息与语音通知' },
  { value: 'quit', label: '退出程序', description: '关闭 ZOVO，并结束当前运行中的后台服务' },
] as const;

interface CloseBehaviorDialogProps {
  open: boolean;
  onClose: () => void;
  /**
   * The result is ignored, so an async handler must deal with its own failures.
   */
  onConfirm: (choice: CloseChoice, remember: boolean) => unknown;
}

/** Asks what closing the main window should do, each time until the user has the choice remembered. */
export function CloseBehaviorDialog({ open, ...question }: CloseBehaviorDialogProps) {
  return open && <Question {...question} />;
}

function Question({ onClose, onConfirm }: Omit<CloseBehaviorDialogProps, 'open'>) {
  const [choice, setChoice] = useState<CloseChoice>('quit');
  const [remember, setRemember] = useState(false);
  const choices = useRef<HTMLFieldSetElement>(null);

  // The listener is registered once, but an effect event reads the state of the latest render; a
  // plain closure would keep confirming the initial 'quit' and false.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    // Enter activates a focused button of the dialog; anywhere else it confirms.
    if (event.target instanceof HTMLButtonElement && event.target.closest('[role=dialog]')?.contains(choices.current))
      return;
    // Keeps the same key press from also activating a focused button outside this dialog.
    event.preventDefault();
    onConfirm(choice, remember);
  });
  useEffect(() => {
    // The capture phase on the window comes before the handlers of the focused element, which
    // therefore can't swallow the key first.
    addEventListener('keydown', onKeyDown, true);
    return () => removeEventListener('keydown', onKeyDown, true);
  }, []);

  return (
    <Dialog
      title="是否退出程序"
      closeLabel="关闭弹窗"
      width={440}
      closeOnBackdrop={false}
      onClose={onClose}
      footer={
        <>
          <Checkbox checked={remember} onChange={setRemember} className="mr-auto">
            不再提示
          </Checkbox>
          <Button onClick={onClose}>取消</Button>
          <Button look="primary" onClick={() => onConfirm(choice, remember)}>
            确认
          </Button>
        </>
      }
    >
      <fieldset ref={choices} className="grid gap-2">
        {CHOICES.map(({ value, label, description }) => (
          <Radio key={value} name="close-behavior" checked={choice === value} onSelect={() => setChoice(value)} card>
            <span>
              {label}
              <span className="block text-note text-muted">{description}</span>
            </span>
          </Radio>
        ))}
      </fieldset>
    </Dialog>
  );
}
