/*
 * Asks for confirmation before a message is deleted and shows its avatar, author, time and
 * summary, so the user can check the choice. The component holds no state: the caller owns the
 * open flag and the message, and both buttons only call back to it.
 */
import { Button } from '../../kit/controls/button.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { AvatarRow } from '../../service/people/avatar-row.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { ChatMessage } from '../formats/chat-message.ts';
import { messageSummary } from './message-summary.ts';

interface DeleteMessageDialogProps {
  open: boolean;
  message: ChatMessage | null | undefined;
  onClose: () => void;
  /** The caller closes the dialog after deleting; the button is busy while the returned promise is pending. */
  onDelete: () => unknown;
}

export function DeleteMessageDialog({ open, message, onClose, onDelete }: DeleteMessageDialogProps) {
  // A missing message keeps the dialog closed even while the open flag is true. The delete
  // button's arrow function returns the result of onDelete, which is how the button gets the
  // promise to wait for; with braces and no return the busy state would be lost.
  return (
    <Dialog
      open={open && Boolean(message)}
      onClose={onClose}
      title="删除信息"
      footer={
        <>
          <Button onClick={onClose}>取消</Button>
          <Button look="danger" onClick={() => onDelete()}>
            删除
          </Button>
        </>
      }
    >
      <p className="text-muted">您确定删除这条信息么？</p>
      {message && (
        <AvatarRow
          size={40}
          className="mt-4 rounded-m bg-page py-0.5 pr-3 pl-0.5"
          avatar={<UserAvatar userId={message.senderUserId} avatar={message.avatar} className="size-full" />}
        >
          <span className="min-w-0">
            <span className="flex items-baseline gap-2">
              <b className="truncate font-semibold">{message.author}</b>
              <time className="shrink-0 text-hint text-faint">{message.timestamp}</time>
            </span>
            <span className="block truncate text-note text-muted">{messageSummary(message)}</span>
          </span>
        </AvatarRow>
      )}
    </Dialog>
  );
}
