// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { client } from '../../service/client.ts';
import { toasts } from '../../service/window/toast-store.ts';
import { createPersonMemory } from './person-memory.ts';

/**
 * The request itself resolves; the refusal is only in the body's non-zero code.
 */
const refusal = { data: { code: 1, message: '对方拒绝添加' } } as never;

describe('person memory', () => {
  test('a friend request is sent once, and counts as sent only after the service accepts it', async () => {
    const post = vi
      .spyOn(client, 'post')
      .mockResolvedValueOnce(refusal)
      .mockResolvedValue({ data: { code: 0 } } as never);
    const memory = createPersonMemory();
    // The first call sets `requesting` before it waits for anything, so the second returns without
    // sending.
    await Promise.all([memory.addFriend('5'), memory.addFriend('5')]);
    expect([memory.get().requested.size, toasts.get().at(-1)?.message]).toEqual([0, '对方拒绝添加']);
    await memory.addFriend('5');
    await memory.addFriend('5');
    // The refusal left user 5 out of `requested`, so the third call sends again and is accepted.
    // The fourth finds the id there, which makes two posts for four calls.
    expect([[...memory.get().requested], post.mock.calls.length]).toEqual([['5'], 2]);
  });

  test('a refused note rejects and is not remembered', async () => {
    vi.spyOn(client, 'put').mockResolvedValue(refusal);
    const memory = createPersonMemory();
    await expect(memory.saveNote('5', '打野')).rejects.toBeDefined();
    // The rejection leaves `saveNote` before the note is stored.
    expect(memory.get().notes).toEqual({});
  });
});
