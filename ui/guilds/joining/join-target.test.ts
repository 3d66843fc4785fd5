/*
 * Checks which pasted texts readJoinTarget takes for an invitation, a guild's id or neither.
 */
import { describe, expect, test } from 'vitest';
import { settings } from '../../service/settings.ts';
import { readJoinTarget } from './join-target.ts';

const SERVICE = settings.SERVICE_BASE_URL;

describe('the join target', () => {
  // Codes come out in lower case. The discover URL yields nothing because only its path is
  // searched, not its query.
  test.each([
    [`${SERVICE}/i/Ab12cd`, { code: 'ab12cd' }],
    [' AB12CD ', { code: 'ab12cd' }],
    [`${SERVICE}/i/ab12cde`, undefined],
    [`${SERVICE}/channels/g-1/c_2/`, { guildId: 'g-1' }],
    ['/channels/g1/c2', { guildId: 'g1' }],
    ['my_guild-7', { guildId: 'my_guild-7' }],
    [`${SERVICE}/discover?next=/channels/g1`, undefined],
    ['一起玩吧', undefined],
    [' ', undefined],
  ])('parses %s as %j', (text, target) => {
    expect(readJoinTarget(text)).toEqual(target);
  });
});
