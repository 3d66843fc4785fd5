/*
 * Shows the comments below a post, with a form for writing one. The data and the requests belong
 * to the discussion passed in; this code holds only the text being typed and the number of rows
 * shown. Replying goes from a row through PostComments to the form's handle, which fills in the
 * text, while a like goes straight to the discussion. Rows are memoised and the form keeps its own
 * state, so neither typing nor a single like renders the whole list again.
 */
import { memo, type RefObject, useImperativeHandle, useRef, useState } from 'react';
import { useBusy } from '../../../kit/controls/behaviour/busy.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/text-area.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { ChatIcon, ReplyIcon } from '../../../kit/display/icons.ts';
import { Skeleton } from '../../../kit/display/skeleton.tsx';
import { useScrolledIntoView } from '../../../kit/hooks/use-scrolled-into-view.ts';
import { useStable } from '../../../kit/hooks/use-stable.ts';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';
import type { CurrentUser } from '../../../service/session/current-user.ts';
import { formatCommunityDateTime } from '../post-time.ts';
import type { CommunityComment } from './discussion.ts';
import { LikeButton } from './like-button.tsx';
import type { useDiscussion } from './use-discussion.ts';

interface PostCommentsProps {
  discussion: ReturnType<typeof useDiscussion>;
  user?: CurrentUser;
}

/**
 * The only way into the form's state from outside, so the text needn't be lifted up to the list.
 */
interface FormHandle {
  replyTo(nickname: string): void;
}

/**
 * The number of rows shown at first and added on each step.
 */
const BATCH = 50;

export function PostComments({ discussion, user }: PostCommentsProps) {
  const { comments, loading, likingId } = discussion;
  const form = useRef<FormHandle>(null);
  // Rows are memoised, so their handlers must keep their identity. A new function on each render
  // would make every row render again.
  const reply = useStable((nickname: string) => form.current?.replyTo(nickname));
  const like = useStable(discussion.toggleCommentLike);
  const [count, setCount] = useState(BATCH);
  // Adds rows before the reader reaches the end of the list. With 120 comments the count goes 50,
  // 100, 150 and then stops, as nothing is left to show.
  const end = useScrolledIntoView(() => setCount(count + BATCH), {
    margin: 800,
    enabled: count < comments.length,
    renewOn: count,
  });
  return (
    <section className="mt-8">
      <h3 className="text-title font-semibold">
        评论 <span className="text-body font-normal text-faint">{comments.length}</span>
      </h3>
      <CommentForm ref={form} user={user} onComment={discussion.comment} />
      {comments.length === 0 &&
        (loading ? (
          <Skeleton className="mt-6 h-20 rounded-m" />
        ) : (
          <EmptyState icon={<ChatIcon />} title="还没有评论，来留下第一条吧。" className="py-10" />
        ))}
      <ul className="mt-2">
        {comments.slice(0, count).map((comment) => (
          <CommentRow key={comment.id} comment={comment} busy={comment.id === likingId} onReply={reply} onLike={like} />
        ))}
      </ul>
      <div ref={end} />
    </section>
  );
}

interface CommentRowProps {
  comment: CommunityComment;
  /** Its like is being sent. */
  busy: boolean;
  /**
   * Takes the nickname only: a reply is an ordinary comment that starts with a mention.
   */
  onReply: (nickname: string) => void;
  onLike: (comment: CommunityComment) => Promise<void>;
}

/**
 * Renders again only when a prop changes identity, so a changed like must arrive as a new comment
 * object; changing the old one in place wouldn't show.
 */
const CommentRow = memo(({ comment, busy, onReply, onLike }: CommentRowProps) => (
  <li className="flex gap-4 py-3.5">
    <UserAvatar userId={comment.userId} avatar={comment.avatar} className="size-10" />
    <div className="min-w-0 grow">
      <p className="flex items-baseline gap-2">
        <b className="truncate font-medium">{comment.nickname}</b>
        <time className="shrink-0 text-hint text-faint">{formatCommunityDateTime(comment.createdAt)}</time>
      </p>
      <p className="mt-0.5 wrap-anywhere whitespace-pre-wrap select-text">{comment.content}</p>
      <div className="mt-1 -ml-3 flex">
        <Button look="ghost" size="s" onClick={() => onReply(comment.nickname)}>
          <ReplyIcon />
          回复
        </Button>
        <LikeButton look="ghost" size="s" likes={comment} busy={busy} onClick={() => void onLike(comment)}>
          点赞
        </LikeButton>
      </div>
    </div>
  </li>
));

interface CommentFormProps {
  ref: RefObject<FormHandle | null>;
  user?: CurrentUser;
  /**
   * Resolves to whether the comment was accepted. On false the text stays in the field.
   */
  onComment: (content: string) => Promise<boolean>;
}

/** Holds the input in its own state, so that typing doesn't re-render the comments. */
function CommentForm({ ref, user, onComment }: CommentFormProps) {
  const [input, setInput] = useState('');
  const field = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => ({
    // Replaces the text in the field and moves the focus there, so the user can go on typing after
    // the prefix.
    replyTo(nickname) {
      setInput(`回复 @${nickname}：`);
      field.current?.focus();
    },
  }));
  // The input compared here is the one from the moment of sending, untrimmed: "hi " is sent as
  // "hi", and the field is cleared if it still holds "hi ". Input of nothing but spaces is never
  // sent.
  const [send, posting] = useBusy(async () => {
    // Keep any text typed while the request was pending.
    if (input.trim() && (await onComment(input.trim()))) setInput((now) => (now === input ? '' : now));
  });
  return (
    <form
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load a new page.
        event.preventDefault();
        send();
      }}
      className="mt-5 flex gap-4"
    >
      <UserAvatar userId={user?.id} avatar={user?.avatar} className="size-10" />
      <div className="grid min-w-0 grow grid-cols-1 gap-2.5">
        <TextArea
          ref={field}
          aria-label="评论内容"
          rows={2}
          maxLength={500}
          placeholder="理性发言，友善互动"
          value={input}
          onChange={setInput}
        />
        <Button type="submit" look="primary" disabled={!input.trim()} busy={posting} className="justify-self-end">
          {posting ? '发布中...' : '发布评论'}
        </Button>
      </div>
    </form>
  );
}
