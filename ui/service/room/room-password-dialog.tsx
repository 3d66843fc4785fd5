import { useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';

interface RoomPasswordDialogProps {
  open: boolean;
  onClose: () => void;
  /**
   * Called with the four digits. The button is busy while the returned promise is pending; the caller closes the
   * dialog.
   */
  onConfirm: (password: string) => unknown;
  /** Called after every edit with the digits so far. */
  onChange?: (digits: string) => void;
  /** "set" to choose a password, "enter" to unlock with one. */
  mode?: 'set' | 'enter';
  /** Why the last password was refused. */
  error?: string;
  onClearError?: () => void;
  title?: string;
  description?: string;
}

const EMPTY = ['', '', '', ''];

/** The four-digit password of a team-up room or a guild channel. */
export function RoomPasswordDialog({
  open,
  onClose,
  onConfirm,
  onChange,
  mode = 'set',
  error,
  onClearError,
  title = mode === 'set' ? '房间加密' : '请输入房间密码',
  description = '请设置房间4位密码',
}: RoomPasswordDialogProps) {
  const [digits, setDigits] = useState(EMPTY);
  const boxes = useRef<(HTMLInputElement | null)[]>([]);
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setDigits(EMPTY);
  }

  const type = (place: number, text: string) => {
    const digit = text.replace(/\D/g, '').at(-1) ?? '';
    const next = digits.with(place, digit);
    setDigits(next);
    onChange?.(next.join(''));
    if (error) onClearError?.();
    if (digit) boxes.current[place + 1]?.focus();
  };

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={title}
      subtitle={mode === 'set' ? description : undefined}
      width={400}
      closeOnEscape={false}
      footer={
        <>
          <Button onClick={onClose}>取消</Button>
          <Button look="primary" disabled={digits.includes('')} onClick={() => onConfirm(digits.join(''))}>
            确认
          </Button>
        </>
      }
    >
      <div className={`flex gap-5 pt-2 ${mode === 'set' ? 'justify-center' : ''}`}>
        {digits.map((digit, place) => (
          <input
            // biome-ignore lint/suspicious/noArrayIndexKey: the boxes never change places.
            key={place}
            ref={(box) => {
              boxes.current[place] = box;
            }}
            aria-label={`第 ${place + 1} 位`}
            aria-invalid={Boolean(error)}
            autoFocus={place === 0}
            autoComplete="off"
            inputMode="numeric"
            value={digit}
            onChange={(event) => type(place, event.target.value)}
            // Select the digit, so that typing replaces it wherever the caret is.
            onFocus={(event) => event.target.select()}
            onKeyDown={({ key }) => key === 'Backspace' && !digit && boxes.current[place - 1]?.focus()}
            className={`rounded-m border bg-window text-center text-hero font-semibold outline-none focus:border-accent aria-invalid:border-2 aria-invalid:border-danger ${mode === 'set' ? 'size-[61px]' : 'size-[73px]'} ${error ? '' : 'border-faint'}`}
          />
        ))}
      </div>
      {error && (
        <p role="alert" className="mt-3 text-note text-danger-text">
          {error}
        </p>
      )}
    </Dialog>
  );
}
