/*
 * Runs `withQuickMessage` on small fixed lists and checks the result's order, length and
 * timestamps. Storage isn't involved, because the function only returns a new list.
 */
import { describe, expect, it } from 'vitest';
import { type QuickMessage, withQuickMessage } from './quick-message-store.ts';

const first: QuickMessage = { id: 'a', title: '上车', content: '五排来人', createdAt: 1, updatedAt: 1 };
/**
 * Differs from `first` only in its id, which is what `withQuickMessage` compares to find the
 * edited phrase.
 */
const second: QuickMessage = { ...first, id: 'b' };

describe('quick messages', () => {
  it.each([
    [
      'a new phrase at the top',
      { title: ' 集合 ', content: ' 语音里等你 ' },
      undefined,
      { title: '集合', content: '语音里等你' },
      0,
    ],
    [
      'an edited phrase in its position',
      { title: '下车', content: '散了' },
      second,
      { title: '下车', content: '散了', id: 'b' },
      1,
    ],
    [
      'an untitled phrase under its first words',
      { title: ' ', content: `${'😄'.repeat(25)}` },
      undefined,
      { title: '😄'.repeat(20) },
      0,
    ],
  ])('stores %s', (_, form, edited, kept, place) => {
    const messages = withQuickMessage([first, second], form, edited, 5) ?? [];
    // The time is passed in as 5: a new phrase gets it twice, while an edited one keeps its
    // `createdAt` of 1.
    expect(messages[place]).toMatchObject({ ...kept, createdAt: edited ? 1 : 5, updatedAt: 5 });
    expect(messages.length).toBe(edited ? 2 : 3);
  });

  it('rejects a blank phrase', () => {
    expect(withQuickMessage([first], { title: '空', content: '  ' })).toBeUndefined();
  });
});
