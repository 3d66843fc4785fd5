/*
 * Checks the backpack's pure helpers against four sparse items: how tabs are formed, how tab and
 * search combine, and what a card prints.
 */
import { describe, expect, test } from 'vitest';
import { categoryTabs } from '../category-tabs.ts';
import { categoryOf, filterBackpack, formatBackpackExpiry, subLineOf } from './backpack-item.ts';

/**
 * Items 1 and 4 share a code under different names, item 2 has only a name and item 3 has neither.
 */
const items = [
  { id: 1, item_type_code: 'avatar_frame', item_type_name: '头像框', spec_label: '30天', stack_batch_count: 2 },
  { id: 2, item_type_name: '卡券' },
  { id: 3 },
  { id: 4, item_type_code: 'avatar_frame', item_type_name: '旧头像框', stack_batch_count: 1 },
];

describe('the backpack', () => {
  test('the first item of a kind names its tab', () => {
    expect(categoryTabs(items.map(categoryOf)).map(({ label }) => label)).toEqual(['全部', '头像框', '卡券', '其他']);
  });

  // The blank search is trimmed to nothing and matches even item 3, which has no text; " FRAME "
  // finds items 1 and 4 through their code.
  test.each([
    ['all', '  ', [1, 2, 3, 4]],
    ['all', ' FRAME ', [1, 4]],
    ['avatar_frame', '30', [1]],
    ['其他', '', [3]],
    ['gone', '', []],
  ])('the tab %s with the search "%s"', (tab, search, ids) => {
    expect(filterBackpack(items, tab, search).map(({ id }) => id)).toEqual(ids);
  });

  test('a card names its variant and its expiry', () => {
    expect(items.map(subLineOf)).toEqual(['30天 2批', '卡券', '其他', '旧头像框']);
    expect(['', '赛季末', '2026-05-21T12:00'].map(formatBackpackExpiry)).toEqual(['永久', '赛季末', '2026/05/21']);
  });
});
