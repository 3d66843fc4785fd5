// @vitest-environment happy-dom
import { act } from 'react';
import type { Root } from 'react-dom/client';
import { describe, expect, test, vi } from 'vitest';
import { place } from '../../kit/layers/place.ts';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { client } from '../../service/client.ts';
import { FriendProfileModal, type FriendProfileModalProps } from './friend-profile-modal.tsx';
import { besideRect } from './person-card.tsx';
import { reportReasons } from './report-reasons.ts';
import { getUserNotes, resolveUserNote } from './user-notes.ts';

const view = { width: 1240, height: 720 };

describe('user cards, notes and report reasons', () => {
  // Each row has the clicked element's edges, the preferred side and the expected corner of a 320
  // by 500 card. At the bottom right, the card's right edge is 1192 + 8 - 8 = 1192, so x is 872,
  // and its bottom is 640 + 56 = 696, so y is 196. The top rows lack room on the preferred side
  // and get the other one. The last row has no `right`, so the element has no width, and the card
  // ends 8 px from the window's edges.
  test.each([
    ['top left', 'left', { x: 8, y: 8, right: 48 }, { x: 56, y: 48 }],
    ['top right', 'right', { x: 1192, y: 8, right: 1232 }, { x: 864, y: 48 }],
    ['bottom left', 'right', { x: 8, y: 640, right: 48 }, { x: 56, y: 196 }],
    ['bottom right', 'left', { x: 1192, y: 640, right: 1232 }, { x: 872, y: 196 }],
    ['very edge', 'left', { x: 1239, y: 719 }, { x: 912, y: 212 }],
  ] as const)(
    'a card for an avatar at the %s, placed on the %s, stays inside the window',
    (_corner, side, rect, at) => {
      const beside = besideRect(rect, side);
      expect(place(beside, { width: 320, height: 500 }, view, beside)).toEqual(at);
    },
  );

  test('notes are requested once per user, and an empty note overrides the remark', async () => {
    const get = vi
      .spyOn(client, 'get')
      .mockResolvedValue({ data: { data: [{ target_user_id: 5, note: null }] } } as never);
    // Only 5 is a valid id here: '5' repeats it, and the zero, negative, fractional and
    // non-numeric ones are dropped before the request.
    const notes = await getUserNotes([5, '5', 0, -3, 2.5, 'x']);
    expect(get.mock.calls[0]?.[0].query).toEqual({ user_ids: [5] });
    // User 5 has an entry whose note is null, which gives an empty note and hides the remark. User
    // 6 has no entry, so the remark stays.
    expect([resolveUserNote(notes, '5', '阿飞'), resolveUserNote(notes, 6, '小满')]).toEqual(['', '小满']);
    expect(await getUserNotes(['0'])).toEqual({});
    // The call with only '0' left no valid id and so sent nothing.
    expect(get).toHaveBeenCalledTimes(1);
    // A refusal is no empty list: the known notes stay.
    get.mockResolvedValue({ data: { code: 7, data: null } } as never);
    await expect(getUserNotes([5])).rejects.toMatchObject({ code: 7 });
  });

  test('report reasons are the service’s valid, enabled ones in order', () => {
    const items = [{ label: '刷屏', sort: 2 }, { label: '外挂' }, { label: '代练', sort: 1 }, { sort: 0 }, null];
    // A reason without `sort` counts as 0 and comes before 1 and 2; the entries without a label
    // are dropped.
    expect(reportReasons(items)).toEqual(['外挂', '代练', '刷屏']);
    // With its only reason disabled the service offers none, so the built-in list is used.
    expect(reportReasons([{ label: '刷屏', enabled: false }])).toContain('其他原因');
  });
});

/**
 * Shared with the tests so that one of them can unmount the first profile before it opens a
 * second.
 */
let root: Root | undefined;

const button = (text: string) => findButton(text) as HTMLButtonElement;
const field = () => document.querySelector('input') as HTMLInputElement;
const type = (text: string) => typeInto(field(), text);

/** Opens a profile; the returned function resolves the request for the stored note. */
async function openProfile(more: Partial<FriendProfileModalProps> = {}) {
  // Does nothing until the notes are requested; then the resolver of that request replaces it.
  let answer = (_answer: unknown) => {};
  vi.spyOn(client, 'get').mockImplementation(async ({ url }) =>
    url === '/api/user/notes' ? new Promise((resolve) => (answer = resolve as typeof answer)) : ({ data: {} } as never),
  );
  root = testRoot();
  const friend = { id: '5', name: '阿飞', note: '旧' };
  await act(() => root?.render(<FriendProfileModal open onClose={() => {}} friend={friend} isFriend {...more} />));
  return (note: string) =>
    act(async () => {
      answer({ data: { data: [{ target_user_id: 5, note }] } });
      // Waits for a timer turn inside `act`, so that the promise callbacks behind the answer have
      // run before the test goes on.
      await new Promise((resolve) => setTimeout(resolve));
    });
}

describe('profile note editor', () => {
  test('a late response overwrites neither the draft nor a note saved since', async () => {
    const save = vi.fn();
    const answer = await openProfile({ onUpdateNote: save });
    await act(() => button('旧').click());
    type('打野阿飞一二三四五六七八');
    await answer('新');
    // The draft survives the answer, and its twelve typed characters are cut to ten.
    expect(field().value).toBe('打野阿飞一二三四五六');
    await act(() => button('取消').click());
    // After cancelling, the button shows the note from the answer, not the one passed in as a
    // prop.
    expect(button('新')).toBeTruthy();

    await act(() => root?.unmount());
    const lateAnswer = await openProfile({ onUpdateNote: save });
    await act(() => button('旧').click());
    type(' 打野 ');
    await act(async () => button('确定').click());
    // This answer still carries the old note although a newer one has been saved; the saved one
    // must win.
    await lateAnswer('旧');
    expect(save).toHaveBeenCalledWith('打野');
    expect(button('打野')).toBeTruthy();
  });

  test('a note that could not be saved stays in the field', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    await openProfile({ onUpdateNote: () => Promise.reject(new Error('offline')) });
    await act(() => button('旧').click());
    type('打野');
    await act(async () => button('确定').click());
    // Both are needed: the draft for another try, and the alert that says why the editor is still
    // open.
    expect([field().value, document.querySelector('[role=alert]')?.textContent]).toEqual([
      '打野',
      '备注保存失败，请稍后重试',
    ]);
  });
});
