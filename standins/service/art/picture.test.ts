/*
 * Draws several kinds of picture in bulk and inspects the SVG text. Keys from picture go to
 * drawPicture, and the results are checked for duplicates, traces of failed values and size. A
 * second test passes markup as a slogan.
 */
import { describe, expect, test } from 'vitest';
import { drawPicture, picture } from './picture.ts';

const GAMES = [
  '英雄联盟',
  '三角洲行动',
  '无畏契约',
  '永劫无间',
  '绝地求生',
  '反恐精英2',
  'Apex英雄',
  '星露谷物语',
  '双人成行',
  '饥荒联机版',
  '城堡',
  '公路',
  '海岛',
  '没听过的',
];
const GOODS = [
  '星光头像框',
  '屏幕分享卡',
  '加速 10 小时',
  '加速 50 小时',
  '10 元礼品卡',
  '键帽',
  '鼠标垫',
  '玩偶',
  '别的',
];
const SEEDS = Array.from({ length: 120 }, (_, index) => 1001 + index);

describe('seeded pictures', () => {
  test.each<[string, string[]]>([
    ['scenes', GAMES.flatMap((game) => [picture.scene(game), picture.scene(game, 3), picture.upright(game)])],
    ['banners', GAMES.map((game) => picture.banner(game, 1280, 400, '缺一个'))],
    ['emblems', GAMES.map((game) => picture.emblem(game))],
    ['posts', GAMES.flatMap((game) => ['招募', '五排赛', '随便聊聊'].map((title) => picture.post(title, game)))],
    ['avatars', SEEDS.slice(0, 30).map((seed) => picture.avatar(seed))],
    ['portraits', SEEDS.flatMap((seed) => [0, 1, 2].map((shot) => picture.portrait(seed, 'female', shot)))],
    ['goods', GOODS.map((name) => picture.goods(name))],
    ['campuses', SEEDS.map((seed) => picture.campus(`第${seed}大学`))],
  ])('%s all differ, are complete and stay under 30 kB', (_, keys) => {
    // A key without a drawing becomes the text "undefined", which the pattern below catches.
    const drawn = keys.map((key) => drawPicture(key) ?? 'undefined');
    // Equal inputs share a key, so a name listed twice would fail here too.
    expect(new Set(drawn).size).toBe(keys.length);
    expect(drawn.filter((svg) => /NaN|undefined|\{\{/.test(svg))).toEqual([]);
    expect(Math.max(...drawn.map((svg) => Buffer.byteLength(svg)))).toBeLessThan(30_000);
  });

  test('a slogan cannot add markup', () => {
    // One part of the slogan is plain markup, the other sits in double braces, which must not let
    // it through.
    expect(drawPicture(picture.banner('', 800, 450, '<script>{{<a>}}'))).not.toMatch(/<script|<a\b/);
  });
});
