/*
 * Looks up a user by UID and offers to send a friend request. Typing only changes the text;
 * submitting a valid number sets `uid`, which enables the query and shows the result area. Editing
 * the text again clears `uid` and hides the result. A successful request is remembered in `asked`,
 * which disables the button for that user, and the friend queries are refreshed.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { ChatIcon } from '../../kit/display/icons.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { answerOf } from '../../service/client.ts';
import { getApiFriendSearchOptions, postApiFriendRequest } from '../../service/operations/friend.ts';
import { refreshFriends } from '../../service/people/friend-queries.ts';
import { ChatUserList, chatUser } from './chat-user-list.tsx';

const silent = { meta: { silent: true } };

/** Finds a user by public UID. */
export function AddFriend() {
  const [text, setText] = useState('');
  // Undefined until a valid UID is submitted, and again after each edit. The query is disabled
  // then, so its placeholder 0 isn't requested.
  const [uid, setUid] = useState<number>();
  const search = useQuery({
    ...getApiFriendSearchOptions({ query: { uid: uid ?? 0 } }),
    enabled: uid !== undefined,
    ...silent,
  });
  const found = uid === undefined ? undefined : search.data?.data;
  // A list rather than a flag: after asking one user and searching for another, returning to the
  // first still shows the request as sent. It lasts until the panel unmounts.
  const [asked, setAsked] = useState<readonly number[]>([]);
  const request = useMutation({
    mutationFn: (target_uid: number) => answerOf(postApiFriendRequest({ body: { target_uid } })),
    onSuccess: (_, target_uid) => {
      // Added only on success, so the button can be used again after a failure.
      setAsked((now) => [...now, target_uid]);
      void refreshFriends();
    },
    ...silent,
  });

  return (
    <div className="flex min-h-0 grow flex-col">
      <form
        className="flex gap-2.5 px-5 pt-5 pb-2"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          const wanted = positiveId(text.trim());
          if (!wanted) return;
          setUid(wanted);
          // Searching for the same UID again refetches.
          if (wanted === uid) void search.refetch();
        }}
      >
        <Field
          aria-label="用户UID"
          placeholder="请输入用户UID"
          autoFocus
          inputMode="numeric"
          value={text}
          onChange={(next) => {
            setText(next);
            // The button sends to `uid`, not to the text. Clearing it here keeps the user from
            // adding someone whose UID is no longer in the field.
            setUid(undefined);
          }}
          className="grow"
        />
        <Button type="submit" look="primary" busy={search.isFetching} className="h-10">
          搜索
        </Button>
      </form>
      {uid !== undefined &&
        (found ? (
          <ChatUserList key={found.id} users={[chatUser(found.id, found)]} columns={1}>
            {() => (
              <>
                <ChatIcon className="mx-2 size-4.5 text-faint" />
                <Button
                  size="s"
                  look="primary"
                  disabled={asked.includes(uid) || request.isPending}
                  onClick={() => request.mutate(uid)}
                >
                  {asked.includes(uid) ? '已发送' : '添加好友'}
                </Button>
              </>
            )}
          </ChatUserList>
        ) : (
          // Announced at once, but fades in late, so that a quick response doesn't make it flash.
          <p className="px-5 py-8 text-center text-faint transition-opacity delay-200 starting:opacity-0">
            未找到该用户
          </p>
        ))}
    </div>
  );
}
