// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { testRoot } from '../../../kit/test-dom.ts';
import type { CommunityPost } from '../post.ts';
import { DEFAULT_COMMUNITY_POST_DRAFT } from './draft.ts';
import { useDraft } from './use-draft.ts';

type Editor = ReturnType<typeof useDraft>;

function Form({ post, onRender }: { post?: CommunityPost; onRender: (editor: Editor) => void }) {
  onRender(useDraft('1', post));
  return null;
}

/** Opens an editor, does something in it, and closes it. Returns the title it offered to restore at first. */
async function visit(post: CommunityPost | undefined, ...steps: ((editor: Editor) => void)[]) {
  let editor: Editor | undefined;
  // Each render replaces `editor`, so a step works with the draft and functions of the latest
  // render.
  const onRender = (now: Editor) => {
    editor = now;
  };
  const root = testRoot();
  await act(async () => root.render(<Form post={post} onRender={onRender} />));
  // Read before the steps, because the first change to the form withdraws the offer.
  const offered = editor?.unsaved?.title;
  // One `act` for each step, so that what a step changes is rendered before the next one reads it.
  for (const step of steps) await act(async () => step(editor as Editor));
  // Unmounts the form, which makes the hook keep its unsaved draft for the next visit.
  await act(async () => root.render(null));
  return offered;
}

const write = (title: string) => (editor: Editor) => editor.onChange({ title });

test('an editor whose changes were taken back offers nothing to restore', async () => {
  const post = { ...DEFAULT_COMMUNITY_POST_DRAFT, id: '7', title: '公告' } as CommunityPost;
  await visit(post, write('公告！'), write('公告'));
  expect(await visit(post)).toBeUndefined();
});

// Uses the key of a new post, so the drafts of post 7 don't mix in. The second visit leaves 新
// before 长文. The first restore takes 新; the second takes 长文 and puts 新 back at the end.
test('a text that was not restored is kept beside a newer one', async () => {
  await visit(undefined, write('长文'));
  expect(await visit(undefined, write('新'))).toBe('长文');
  const restored: string[] = [];
  const restore = (editor: Editor) => editor.restore();
  const note = (editor: Editor) => void restored.push(editor.draft.title);
  await visit(undefined, restore, note, restore, note);
  expect(restored).toEqual(['新', '长文']);
});
