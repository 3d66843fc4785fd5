// Which world a game plays in, and the formats that are cut out of it.
import { byWords, dice, hash, nth } from '../dice.ts';
import { across, at, blurred, box, fade, flipped, svg, type View, words } from '../svg.ts';
import type { Motif } from '../things/motifs.ts';
import { type Hour, LIGHTS, type Stage, stageOf } from './stage.ts';
import { castle, desertCity, harbour, highway, neonCity, snowTemple } from './towns.ts';
import { campfire, canyon, dropZone, farm, lagoon, skyIslands, valley } from './wilds.ts';

interface World {
  draw: (stage: Stage) => string[];
  /** The game that shows this world at its default time of day; other games of the kind get another time. */
  game: string;
  kind: RegExp;
  hour: Hour;
  motif: Motif;
  color: string;
}

const world = (draw: World['draw'], game: string, kind: RegExp, hour: Hour, motif: Motif, color: string): World => ({
  draw,
  game,
  kind,
  hour,
  motif,
  color,
});

const WORLDS = [
  world(valley, '英雄联盟', /联盟|峡谷|刀塔|dota|荣耀|云顶/i, 'aurora', 'crystal', '#2f6bff'),
  world(desertCity, '三角洲行动', /三角洲|战地|召唤|沙漠|塔科夫|突围/, 'gold', 'stripes', '#1f9a6b'),
  world(neonCity, '无畏契约', /契约|赛博|先锋|都市|绝区|侠盗/, 'neon', 'sight', '#f03e6b'),
  world(snowTemple, '永劫无间', /永劫|剑|侠|神话|只狼|寒|燕云/, 'night', 'swords', '#7a45e0'),
  world(dropZone, '绝地求生', /求生|精英$|堡垒|坦克|雷霆/, 'noon', 'parachute', '#f59a1f'),
  world(harbour, '反恐精英2', /反恐|彩虹|火线|港|舰/, 'dusk', 'anchor', '#1f8ab8'),
  world(canyon, 'Apex英雄', /apex|星际|星穹|命运|太空|深空|潜兵/i, 'ember', 'planet', '#e04a2f'),
  world(farm, '星露谷物语', /物语|农|牧场|我的世界|帕鲁/, 'noon', 'sprout', '#62b52f'),
  world(skyIslands, '双人成行', /双人|双影|派对|原神|光遇|糖豆/, 'dawn', 'balloon', '#e86bb8'),
  world(campfire, '饥荒联机版', /饥荒|森林|黎明|生存|泰拉|腐蚀/, 'night', 'flame', '#6b4a3f'),
  world(castle, '城堡', /城堡|魔|法环|之门|幻想|暗黑|猎人|帝国|文明/, 'dusk', 'tower', '#5a55b8'),
  world(highway, '公路', /公路|车|竞速|地平线|飞驰/, 'ember', 'flag', '#d93a45'),
  world(lagoon, '海岛', /海|岛|潜水/, 'gold', 'wave', '#14b0b8'),
];

const HOURS = Object.keys(LIGHTS) as Hour[];

export const worldOf = (game: string): World =>
  byWords(
    WORLDS.map((one) => [one.kind, one] as const),
    game,
  ) ?? nth(WORLDS, hash(game));

/** The whole stage of a game's world. */
export function scenery(game: string, variant = 0): string {
  const { draw, hour, game: own } = worldOf(game);
  const shift = variant + (game === own ? 0 : 1 + (hash(game) % 7));
  const parts = draw(stageOf(nth(HOURS, HOURS.indexOf(hour) + shift), `${game}/${variant}`));
  return shift % 2 ? flipped(...parts) : parts.join('');
}

/** The largest view of the stage in a format, near the middle. */
function viewOf(width: number, height: number, tallest = width < height ? 620 : 540): View {
  const wide = Math.min(1280, (tallest * width) / height);
  const high = (wide * height) / width;
  return [-wide / 2, high < 540 ? (540 - high) * 0.55 : 540 - high, wide, high];
}

export function scene(game: string, variant: number, width: number, height: number): string {
  const [x, y, wide, high] = viewOf(width, height);
  // Variants also move the camera, so that covers of one game differ in more than their colours.
  const room = variant && width > height ? Math.floor(Math.min(160, 640 + x)) : 0;
  const pan = dice(`${game}/${variant}`).roll(-room, room);
  return svg(width, height, [scenery(game, variant)], [x + pan, y, wide, high]);
}

/** The slogan goes at the right of a strip, and at the top of any other format: pages put text at the lower left. */
export function banner(game: string, width: number, height: number, slogan: string): string {
  if (!slogan) return scene(game, 0, width, height);
  const strip = width / height > 2.4;
  const view = viewOf(width, height, 640);
  const [x, y, wide, high] = view;
  const size = Math.min(high * 0.16, (wide * (strip ? 0.34 : 0.84)) / [...slogan].length);
  const lettering = (fill: string) =>
    strip
      ? words(slogan, x + wide * 0.95, y + high / 2, size, fill, 'end')
      : words(slogan, 0, y + high * 0.17, size, fill);
  const shade = strip
    ? box(0, y, wide / 2, high, across('#120a3800', '#120a3870', '#120a3899'))
    : box(x, y, wide, high / 2, fade('#0b0c1ea0', '#0b0c1e00'));
  return svg(
    width,
    height,
    [scenery(game), shade, at(0, 4, 1, blurred(5, lettering('#0b0c1e'))), lettering('#fff')],
    view,
  );
}
