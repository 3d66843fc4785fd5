// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../../kit/test-dom.ts';
import { queryClient } from '../../../service/query-client.ts';
import type { CommunityComment, Discussion } from './discussion.ts';
import { PostComments } from './post-comments.tsx';
import { useDiscussion } from './use-discussion.ts';

/**
 * The text doubles as the id, so comments in one test need different texts.
 */
const comment = (content: string): CommunityComment => ({
  id: content,
  userId: '1',
  nickname: '路人',
  avatar: '',
  content,
  createdAt: '',
  liked: false,
  likes: 0,
});

/** An operation whose answers are given by the test. */
function operation<Answer>() {
  // The resolvers of the calls still waiting, oldest first. Each answer settles the oldest one,
  // and act lets React finish the resulting updates before the test goes on.
  const answers: ((answer: Answer) => void)[] = [];
  const call = vi.fn(() => new Promise<Answer>((resolve) => answers.push(resolve)));
  return { call, answer: (answer: Answer) => act(async () => answers.shift()?.(answer)) };
}

interface CommentsProps {
  service: Discussion;
  onRender: (discussion: ReturnType<typeof useDiscussion>) => void;
}

function Comments({ service, onRender }: CommentsProps) {
  const discussion = useDiscussion(service, 7);
  // Hands out the hook's result on every render, so the assertions see the latest state.
  onRender(discussion);
  return <PostComments discussion={discussion} />;
}

test('what the user does while an answer is awaited is kept, and comments are liked one at a time', async () => {
  // Keeps requests made while rendering off the network.
  vi.stubGlobal('fetch', async () => Response.json({ code: 1 }));
  onTestFinished(() => void vi.unstubAllGlobals());
  const load = operation<Awaited<ReturnType<Discussion['load']>>>();
  const post = operation<CommunityComment>();
  const like = operation<{ liked: boolean; likes: number }>();
  const service: Discussion = {
    load: load.call,
    comment: post.call,
    toggleCommentLike: like.call,
    // Answers at once, unlike the other three, because the test needs this like to finish before
    // the list has loaded.
    togglePostLike: async () => ({ liked: true, likes: 8 }),
  };
  let discussion: ReturnType<typeof useDiscussion> | undefined;
  await act(async () =>
    testRoot().render(
      <QueryClientProvider client={queryClient}>
        <Comments
          service={service}
          onRender={(now) => {
            discussion = now;
          }}
        />
      </QueryClientProvider>,
    ),
  );
  const field = document.querySelector('textarea');

  // The list is still loading here, so the comment is sent before the existing ones are known.
  typeInto(field, '第二条');
  await act(async () => findButton('发布评论')?.click());
  // Typed while the comment is on its way. The field may be cleared only if it still holds the
  // text that was sent.
  typeInto(field, '写了一半');
  await post.answer(comment('第二条'));
  expect(field?.value).toBe('写了一半');

  // Liked before the load is answered. The answer below still says 7 and not liked, and must not
  // undo the newer state.
  await act(async () => discussion?.togglePostLike());
  await load.answer({ liked: false, likes: 7, comments: [comment('第一条')] });
  // The loaded list doesn't contain the new comment, which has to be kept and placed after it.
  expect(discussion?.comments.map(({ content }) => content)).toEqual(['第一条', '第二条']);
  expect(discussion?.likes).toEqual({ liked: true, likes: 8 });

  // Only the like buttons of the two comments have aria-pressed. The second is clicked while the
  // first like is unanswered, so just one call may go out.
  for (const button of document.querySelectorAll<HTMLElement>('[aria-pressed]')) await act(async () => button.click());
  expect(like.call).toHaveBeenCalledTimes(1);
  await like.answer({ liked: true, likes: 1 });
  // The answer belongs to the first comment and leaves the second as it was.
  expect(discussion?.comments.map(({ likes }) => likes)).toEqual([1, 0]);
});
