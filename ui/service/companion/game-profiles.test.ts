// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import {
  buildCompanionSettingsWithGameProfiles,
  type CompanionGameProfile,
  normalizeCompanionGameProfiles,
} from './game-profiles.ts';

const profile = (game: string, price_hour: number) => ({ game, price_hour }) as CompanionGameProfile;

describe('companion game profiles', () => {
  test.each([
    [{ game: 'LOL, lol ,英雄联盟,Foo,foo', price_hour: 30 }, ['英雄联盟 30', 'Foo 30', 'foo 30']],
    [{ game: 'lol', game_profiles: [] }, ['英雄联盟 0']],
    [{ game: 'lol,apex', price_hour: 30, game_profiles: [profile('pubg', 1), profile('LOL', 2)] }, ['英雄联盟 2']],
    [{ game_profiles: [profile('lol', 2)] }, []],
  ])('normalises the profiles of %j', (settings, expected) => {
    expect(normalizeCompanionGameProfiles(settings).map(({ game, price_hour }) => `${game} ${price_hour}`)).toEqual(
      expected,
    );
  });

  test('the flat fields of a saved record mirror its first game', () => {
    const saved = buildCompanionSettingsWithGameProfiles({ price_hour: 9, rank: '大师' }, [
      profile('lol', 1),
      profile('apex', 2),
    ]);
    expect(saved).toEqual({
      game: '英雄联盟,Apex英雄',
      price_hour: 1,
      rank: '大师',
      game_profiles: [profile('英雄联盟', 1), profile('Apex英雄', 2)],
    });
  });
});
