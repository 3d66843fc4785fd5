import { expect, test } from 'vitest';
import { bountyPermissions } from './bounty-rules.ts';

test.each([
  [0, 12, '12', 'owner canSelect canClose'],
  [3, 12, '12', 'owner canClose canStart'],
  [4, 12, '12', 'owner canComplete canArbitrate'],
  [-1, 12, '12', 'owner'],
  [0, undefined, undefined, 'canApply'],
  [4, 12, '13', ''],
])('a bounty in status %i, published by %s and seen by %s, allows "%s"', (status, publisher, viewer, expected) => {
  const allowed = Object.entries(bountyPermissions(status, publisher, viewer)).filter(([, may]) => may);
  expect(allowed.map(([name]) => name).join(' ')).toBe(expected);
});
