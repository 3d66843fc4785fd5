/*
 * Checks how entries get their names and how a search filters and groups them, on one shared list
 * of three friends.
 */
import { describe, expect, test } from 'vitest';
import { friendEntries, friendRows } from './friend-entries.ts';

describe('the friend panel', () => {
  const entries = friendEntries(
    [
      { user_id: 1, nickname: 'ab', remark: '隐藏的备注' },
      { user_id: 2, uid: 91_230, nickname: '南瓜', remark: '老同学', online: true },
      { user_id: 4123 },
    ],
    { 1: '' },
    [{ id: '2', unread: 3, lastMessage: '来一把' }],
  );

  test('names a friend by note, remark, nickname or id, and an empty note hides the remark', () => {
    expect(entries).toMatchObject([
      { name: 'ab' },
      { name: '老同学', unread: 3, lastMessage: '来一把' },
      { name: '4123' },
    ]);
  });

  // "123" finds friend 2 through the uid 91230 and friend 4123 through the id. "Ab" finds nothing
  // because case counts.
  test.each([
    ['', ['在线 1个活跃', '2', '离线 2', '1', '4123']],
    ['123', ['在线 1个活跃', '2', '离线 1', '4123']],
    ['ab', ['离线 1', '1']],
    ['Ab', []],
  ])('lists for the search "%s"', (search, expected) => {
    expect(friendRows(entries, search).map((row) => ('count' in row ? `${row.title} ${row.count}` : row.id))).toEqual(
      expected,
    );
  });
});
