// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { getGameIds, saveGameId } from './game-ids.ts';

it('saveGameId keeps one entry per game, with the last saved at the end', () => {
  const broken = [{ gameId: '1', value: 'x' }, { gameId: 2, value: ' ' }, null];
  localStorage.setItem('zovo_game_ids', JSON.stringify(broken));
  saveGameId({ gameId: 1, gameName: '英雄联盟', value: ' 夜航船 ' });
  saveGameId({ gameId: 2, gameName: '无畏契约', value: 'a' });
  saveGameId({ gameId: 1, gameName: '英雄联盟', value: '夜航船2' });
  expect(getGameIds().map(({ gameId, value }) => [gameId, value])).toEqual([
    [2, 'a'],
    [1, '夜航船2'],
  ]);
});
