/*
 * Shows whether a room is locked and lets its owner change that. Locking opens a password dialog
 * and unlocking acts at once; both go through the room's mutations, and the new state arrives as
 * props when the cached record changes. A failed lock is reported inside the dialog, while
 * unlocking reports through toasts.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { EyeIcon, EyeOffIcon, LockIcon, UnlockIcon } from '../../kit/display/icons.ts';
import { Spinner } from '../../kit/display/spinner.tsx';
import { getErrorMessage } from '../../service/client.ts';
import { RoomPasswordDialog } from '../../service/room/room-password-dialog.tsx';
import { useFormError } from '../../service/window/use-late-failure.ts';
import { lockRoom, unlockRoom } from './room-detail.ts';

interface RoomLockProps {
  roomId: string;
  isOwner: boolean;
  isPrivate: boolean;
  password: string;
}

/** Shows a locked room's password to all members, and the lock button to the owner. */
export function RoomLock({ roomId, isOwner, isPrivate, password }: RoomLockProps) {
  const [asking, setAsking] = useState(false);
  const { error, setError, fail } = useFormError(asking);
  // unlockRoom resolves only after its refresh, so the spinner stays until then.
  const [unlock, unlocking] = useBusy(() => unlockRoom(roomId));

  // Clears the message of an earlier attempt first, so that the dialog opens without it.
  const ask = () => {
    setError('');
    setAsking(true);
  };
  // Handles both outcomes, so the promise given to the dialog resolves even on failure. The dialog
  // closes only after success; otherwise it stays open with the service's message.
  const lock = (digits: string) =>
    lockRoom(roomId, digits).then(
      () => setAsking(false),
      (failure) => fail(getErrorMessage(failure, '修改失败')),
    );

  return (
    <div className="flex shrink-0 items-center gap-1">
      {isOwner &&
        (isPrivate ? (
          <IconButton label="解除密码限制" ignoreDoubleClick busy={unlocking} onClick={() => unlock()}>
            {unlocking ? <Spinner className="size-4" /> : <LockIcon className="text-warning" />}
          </IconButton>
        ) : (
          <IconButton label="上锁" title="设置房间密码" tip={false} ignoreDoubleClick onClick={ask}>
            <UnlockIcon />
          </IconButton>
        ))}
      {isPrivate && <Password key={password} password={password} />}
      <RoomPasswordDialog
        open={asking}
        onClose={() => setAsking(false)}
        onConfirm={lock}
        error={error}
        onClearError={() => setError('')}
      />
    </div>
  );
}

/**
 * The parent uses the password as this component's key, so a changed password mounts a new one,
 * hidden again.
 */
function Password({ password }: { password: string }) {
  const [revealed, setRevealed] = useState(false);
  // The dots also appear when the password is revealed but empty, for example before the record
  // includes it.
  return (
    <div className="flex h-7 items-center gap-1.5 rounded-s bg-raised pr-0.5 pl-2.5 text-note">
      <span className="text-faint">密码</span>
      <span className="w-9 text-center font-mono select-text">{(revealed && password) || '••••'}</span>
      <IconButton size="s" label={revealed ? '隐藏房间密码' : '显示房间密码'} onClick={() => setRevealed(!revealed)}>
        {revealed ? <EyeOffIcon /> : <EyeIcon />}
      </IconButton>
    </div>
  );
}
