import { useLayoutEffect, useRef, useState } from 'react';
import { onDemand } from '../../kit/on-demand.tsx';
import { getErrorMessage } from '../client.ts';

const RoomPasswordDialog = onDemand(async () => (await import('./room-password-dialog.tsx')).RoomPasswordDialog);

interface PasswordPromptProps<Locked> {
  /** The channel or room; without one the prompt is closed. */
  locked?: Locked;
  onClose: () => void;
  /**
   * Checks the password, and rejects if it is wrong. `enter` is called next, or `giveUp` if the prompt was closed.
   * Resolves to undefined if the user has asked for anything else meanwhile.
   */
  unlock: (locked: Locked, password: string) => Promise<{ enter: () => void; giveUp?: () => void } | undefined>;
}

/** Asks for the password of a channel or room until it is right. */
export function PasswordPrompt<Locked>({ locked, onClose, unlock }: PasswordPromptProps<Locked>) {
  const [error, setError] = useState('');
  const asked = useRef(locked);
  useLayoutEffect(() => {
    asked.current = locked;
    return () => {
      asked.current = undefined;
    };
  });

  const confirm = async (password: string) => {
    if (!locked) return;
    try {
      const unlocked = await unlock(locked, password);
      if (!unlocked) return;
      if (asked.current !== locked) return unlocked.giveUp?.();
      close();
      unlocked.enter();
    } catch (failure) {
      if (asked.current === locked) setError(getErrorMessage(failure, '密码错误'));
    }
  };
  const close = () => {
    setError('');
    onClose();
  };

  return (
    <RoomPasswordDialog
      open={locked !== undefined}
      onClose={close}
      onConfirm={confirm}
      mode="enter"
      error={error}
      onClearError={() => setError('')}
    />
  );
}
