/*
 * Finds a user by UID and sends a friend request, inside a dialog. The typed text yields a uid,
 * which drives the search query, and the user found there is shown with a send button. The outcome
 * of a request is stored with its uid and counts only while that uid is the one in the field. A
 * failure appears at the field, and is also handed to the late-failure hook for the case that the
 * form has closed.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { getApiFriendSearchOptions, postApiFriendRequest } from '../../service/operations/friend.ts';
import { refreshFriends } from '../../service/people/friend-queries.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { useLateFailure } from '../../service/window/use-late-failure.ts';

export function AddFriendModal({ open, onClose }: { open: boolean; onClose: () => void }) {
  return (
    <Dialog open={open} onClose={onClose} title="添加好友" subtitle="输入用户UID搜索并添加好友">
      <FriendRequestForm />
    </Dialog>
  );
}

function FriendRequestForm() {
  const [text, setText] = useState('');
  /** The result carries its uid, since it may arrive after another was typed. No `error` means success. */
  const [answered, setAnswered] = useState<{ uid: number; error?: string }>();
  // Digits only, with spaces around them allowed: " 12 " gives 12, while "12a" or an empty field
  // gives undefined and no search.
  const uid = /^\d+$/.test(text.trim()) ? Number(text) : undefined;
  // The 0 merely fills the required parameter while the query is disabled.
  const { data: found } = useQuery({
    ...getApiFriendSearchOptions({ query: { uid: uid ?? 0 } }),
    enabled: uid !== undefined,
    select: (answer) => answer.data,
    meta: { silent: true },
  });
  // An empty field shares the query key of a typed "0", so the uid is checked again here to keep a
  // cached answer from showing.
  const user = uid !== undefined && found?.id ? found : undefined;
  const outcome = answered?.uid === uid ? answered : undefined;
  const sent = outcome !== undefined && !outcome.error;

  const reportIfClosed = useLateFailure();
  const [send, sending] = useBusy(async () => {
    // Pressing Enter can submit the form before a user is found or after a success, when there is
    // no button.
    if (uid === undefined || !user || sent) return;
    try {
      await answerOf(postApiFriendRequest({ body: { target_uid: uid } }));
      setAnswered({ uid });
      // Not awaited, so the busy state doesn't last until the friend list has been refreshed.
      void refreshFriends();
    } catch (failure) {
      const error = getErrorMessage(failure, '发送失败');
      setAnswered({ uid, error });
      reportIfClosed(error);
    }
  });

  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        send();
      }}
      className="flex min-h-34 flex-col"
    >
      <Field
        aria-label="用户UID"
        placeholder="请输入用户UID"
        inputMode="numeric"
        autoComplete="off"
        autoFocus
        value={text}
        onChange={(typed) => {
          setText(typed);
          // Any edit drops the last outcome, so returning to the same uid allows another request.
          setAnswered(undefined);
        }}
        error={outcome?.error}
      />
      {user && (
        <div className="mt-auto flex h-17 items-center gap-3 rounded-m bg-page px-4">
          <UserAvatar avatar={user.avatar} className="size-10" />
          <div className="min-w-0 grow">
            <p className="truncate font-medium">{user.nickname}</p>
            <p className="text-hint text-faint">UID: {user.uid || user.id}</p>
          </div>
          {sent ? (
            <span role="status" className="text-note text-success">
              已发送
            </span>
          ) : (
            <Button type="submit" size="s" look="primary" busy={sending}>
              {sending ? '发送中...' : '添加好友'}
            </Button>
          )}
        </div>
      )}
    </form>
  );
}
