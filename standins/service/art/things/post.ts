// The picture of a post: its title's subject, in front of its game's world.
import { byWords, hash, nth } from '../dice.ts';
import { likeness } from '../people/likeness.ts';
import { scene, scenery } from '../scenes/world.ts';
import {
  across,
  around,
  at,
  blurred,
  box,
  clipped,
  dashed,
  disc,
  edged,
  fade,
  glow,
  line,
  paired,
  path,
  ring,
  sparkle,
  svg,
  times,
  turned,
} from '../svg.ts';
import { COLORS } from './badges.ts';
import { gift, headset } from './goods.ts';
import { MOTIFS } from './motifs.ts';

/**
 * Draws a 960 by 540 picture for a post from its title and game. The title is matched against
 * SUBJECTS; a match gives a builder that returns a list of markup pieces, which post lays over a
 * blurred, darkened backdrop, and without a match the scene fills the picture alone. Builders draw
 * around 0,0 in the middle. Their variety comes from the seed they are given, not from stored
 * state.
 */
const GOLD = across('#ffe9a3', '#ffc53c', '#d9820f');

/**
 * The confetti comes first and so lies behind the cup. Piece 5, for example, is turned by 235
 * degrees and starts at x 224.
 */
const trophy = () => [
  times(18, (index) => turned(index * 47, box(190 + (index % 4) * 34, 0, 16, 8, nth(COLORS, index), 2))),
  paired(line('M80-110h52C136-40 100-20 62-14', '#f0a82f', 15)),
  path('M-90-140H90C92-40 60 10 16 24Q12 70 50 88H-50Q-12 70-16 24C-60 10-92-40-90-140', GOLD),
  box(-100, -150, 200, 18, '#ffe9a3', 9),
  box(-76, 86, 152, 58, fade('#4a3f73', '#241f45'), 8),
  box(-42, 104, 84, 22, GOLD, 4),
  at(0, -68, 0.8, MOTIFS.swords('#fff', '#b86a0a')),
];

/**
 * The dashed route starts at the ring and ends at 150,-50, next to the tip of the pin, so these
 * three must be moved together.
 */
const map = () => [
  turned(
    -5,
    edged('M-230-130-76-150 76-130 230-150V130L76 150-76 130-230 150z', '#f7e8c4', 8),
    path('M-76-150 76-130V150L-76 130z', '#00000014'),
    line('M-226 10C-100-60-20 110 226 40', '#8fd0e0', 18),
    at(-140, -76, 0.7, MOTIFS.mountain('#a8946b', 'none')),
    at(150, 96, 0.55, MOTIFS.tower('#a8946b', '#f7e8c4')),
    dashed('M-170 96C-60 120-90-30 0-30S100 10 150-50', '#e0453c', 7, '10 16'),
    ring(-170, 96, 13, '#2f6bff', 8),
    at(152, -52, 1, path('M0 0C-60-64-26-88 0-88S60-64 0 0', '#f0454f'), disc(0, -58, 12, '#fff')),
  ),
];

/**
 * The three rows sit at y -44, 8 and 60, with text strokes 138, 112 and 86 long.
 */
const notice = () => [
  turned(7, box(-130, -156, 260, 312, '#c9b88f', 12)),
  turned(
    -4,
    box(-130, -160, 260, 320, fade('#fffaf0', '#f0e3c4'), 12),
    line('M-60-106H60', '#33385c', 16),
    times(3, (row) =>
      at(
        0,
        -44 + row * 52,
        1,
        line('M-96 0l10 10 18-22', '#14a87a', 8),
        line(`M-44 0h${138 - row * 26}`, '#a8a3b0', 11),
      ),
    ),
    disc(78, 112, 30, '#e0453c'),
    at(78, 112, 0.36, MOTIFS.crown('#ffe0d6', '#ffe0d6')),
    disc(0, -158, 13, '#2f6bff'),
  ),
];

/**
 * Three faces at x -255, -85 and 85, then a dashed free place at 255 that carries on their up and
 * down rhythm. Adding the seat number asks likeness for a different face at each seat.
 */
const team = (seed: number) => [
  times(3, (seat) =>
    at(
      -255 + seat * 170,
      seat % 2 ? -24 : 24,
      1,
      disc(0, 0, 82, '#fff'),
      clipped('M0-76a76 76 0 1 0 .1 0z', likeness((seed % 900) + seat, 'unknown')),
    ),
  ),
  disc(255, -24, 78, '#0b2a30cc'),
  dashed('M255-102a78 78 0 1 0 .1 0', '#00d3dd', 6, '14 14'),
  line('M255-54v60M225-24h60', '#00d3dd', 11),
];

const gears = () => [
  at(-50, 20, 2.7, MOTIFS.gear('#e8eaf5', '#00d3dd')),
  at(128, -78, 1.5, turned(20, MOTIFS.gear('#ffc53c', '#fff'))),
];

/**
 * Both ends of a bar use the same index, so it reaches equally far above and below the middle; the
 * seed shifts where the row of heights begins.
 */
const music = (seed: number) => [
  paired(
    line(
      times(
        7,
        (bar) =>
          `M${180 + bar * 26} ${-nth([30, 64, 40, 80, 22], bar + seed)}V${nth([30, 64, 40, 80, 22], bar + seed)}`,
      ),
      '#4fe3ff',
      11,
    ),
  ),
  ...headset(nth(COLORS, seed)),
];

/**
 * Patterns overlap: a title with 更新公告 fits both the notice and the gears, and byWords settles
 * which is taken. The gift is wrapped because it wants a colour, not a seed.
 */
const SUBJECTS: [RegExp, (seed: number) => string[]][] = [
  [/公约|问卷|公告|规则|规矩|须知|通知/, notice],
  [/攻略|手册|时间表|地图|路线|点位|教学|指南/, map],
  [/赛|冠军|战报/, trophy],
  [/招募|招人|组队|车队|搭子/, team],
  [/福利|抽奖|奖励|礼/, (seed) => gift(nth(COLORS, seed))],
  [/更新|调整|版本|维护|设置/, gears],
  [/歌|音乐|电台/, music],
];

export function post(title: string, game: string): string {
  const seed = hash(title + game);
  const subject = byWords(SUBJECTS, title);
  if (!subject) return scene(game || title, seed % 64, 960, 540);
  // Painted from back to front: the shade, about a third opaque, must follow the scenery and
  // precede the subject, or it would darken the subject too.
  const content = [
    blurred(3, at(0, -284, 1.05, scenery(game || title, seed % 8))),
    box(-480, -270, 960, 540, '#0b0c1e55'),
    around(12, path('M0 0-60-600H60z', '#ffffff0c')),
    glow(0, 0, 340, '#ffe9c2'),
    at(0, 0, 1.12, ...subject(seed)),
    sparkle(-300, -160, 18),
    sparkle(320, 150, 13),
  ];
  return svg(960, 540, content, [-480, -270, 960, 540]);
}
