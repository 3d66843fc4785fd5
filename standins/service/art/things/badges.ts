// Square signs: the emblem of a game, the icon of a guild, the crest of a university.
import { byWords, dice, hash, nth } from '../dice.ts';
import { worldOf } from '../scenes/world.ts';
import {
  around,
  at,
  box,
  darker,
  disc,
  edged,
  fade,
  glow,
  lighter,
  line,
  paired,
  path,
  ring,
  slant,
  svg,
  times,
  turned,
  words,
} from '../svg.ts';
import { MOTIFS, type Motif } from './motifs.ts';

/**
 * Names are mapped to these by hash or dice, so adding, removing or moving an entry recolours
 * existing signs and goods. The controller and the stickers in goods.ts also take entries by fixed
 * position.
 */
export const COLORS = [
  '#2f6bff',
  '#f0562f',
  '#14a87a',
  '#8a45e8',
  '#e89a14',
  '#14a0c9',
  '#e8408a',
  '#4a5578',
  '#6bab24',
  '#c92f45',
];
const GOLD = '#ffd45e';
const NAMES = Object.keys(MOTIFS) as Motif[];
/**
 * Relies on the order of the keys in `MOTIFS`: whatever stands before `book` may be picked at
 * random for a game or guild. A motif added there joins the pool and can change existing icons.
 */
const PLAYFUL = NAMES.slice(0, NAMES.indexOf('book'));

/**
 * Puts the origin in the middle of the square, which lets `turned`, `around` and `flipped` work
 * about the centre of the sign.
 */
const square = (...content: string[]) => svg(256, 256, content, [-100, -100, 200, 200]);
const ground = (color: string) => box(-100, -100, 200, 200, slant(lighter(color, 0.12), darker(color, 0.55)));
/**
 * The motif is drawn twice, first as a translucent dark copy 5 units lower, which then shows as a
 * shadow under the bright one.
 */
const raised = (motif: Motif, size: number, second: string) =>
  at(0, 5, size, MOTIFS[motif]('#0b0c1e40', '#0b0c1e40')) + at(0, 0, size, MOTIFS[motif]('#fff', second));

/**
 * `worldOf` finds a world for any name, but only the game that the world is named after takes its
 * colour and motif. Another game of the same kind gets its own from the dice, so that the two
 * emblems differ.
 */
export function emblem(game: string): string {
  const world = worldOf(game);
  const { pick } = dice(game);
  const own = world.game === game;
  const color = own ? world.color : pick(COLORS);
  // A hexagon, a diamond and a circle. The arc of the circle ends 0.1 beside its start, because an
  // arc whose ends coincide is not drawn.
  const plates = ['M0-88 78-44v88L0 88-78 44v-88z', 'M0-96 96 0 0 96-96 0z', 'M0-84a84 84 0 1 0 .1 0z'];
  return square(
    ground(color),
    glow(-30, -60, 130, lighter(color, 0.4)),
    edged(pick(plates), `${darker(color, 0.7)}70`, 3, `${lighter(color, 0.6)}80`),
    raised(own ? world.motif : pick(PLAYFUL), 1.12, GOLD),
  );
}

const GUILD_SIGNS: [RegExp, Motif][] = [
  [/猫/, 'owl'],
  [/校|学院|大学/, 'book'],
  [/情报/, 'radar'],
  [/慢|茶/, 'moon'],
  [/老年|养老/, 'cup'],
  [/独立|同好/, 'gamepad'],
  [/特勤/, 'bolt'],
  [/三排/, 'swords'],
];

/**
 * The order of the checks matters: a guild whose name starts with the game's name gets that game's
 * emblem, then a name ending in 大学 or 学院 gets a crest, and only the rest get a sign of their own.
 */
export function guildIcon(name: string): string {
  const world = worldOf(name);
  if (name.startsWith(world.game)) return emblem(world.game);
  if (/(大学|学院)$/.test(name)) return crest(name);
  const { pick } = dice(name);
  // Rays and stripes reach past the square, whose half diagonal is about 141, so no ends show in
  // the corners. The discs of 66, 90 and 114 overlap, which makes the middle brightest.
  const patterns = [
    around(10, path('M0 0-24-150h48z', '#ffffff18')),
    turned(
      40,
      times(5, (index) => box(-150, -130 + index * 56, 300, 26, '#ffffff14')),
    ),
    times(3, (index) => disc(0, 0, 66 + index * 24, '#ffffff14')),
  ];
  return square(ground(pick(COLORS)), pick(patterns), raised(byWords(GUILD_SIGNS, name) ?? pick(PLAYFUL), 1.2, GOLD));
}

/**
 * The single sign 工 in the last row also matches 化工, so the narrower row has to stay above it.
 */
const SUBJECTS: [RegExp, Motif][] = [
  [/医|药/, 'cross'],
  [/农|林/, 'wheat'],
  [/海洋|海事|航海/, 'anchor'],
  [/航空|航天/, 'planet'],
  [/政法|财经/, 'scales'],
  [/外国语|外语|国际/, 'globe'],
  [/师范/, 'book'],
  [/传媒|艺术|美术|音乐/, 'quill'],
  [/化工/, 'flask'],
  [/科技|信息|电/, 'atom'],
  [/工|交通/, 'gear'],
];

const paper = '#faf6ec';
/**
 * Six leaves climb the right side from 22 to 107 degrees, measured from the bottom, and `paired`
 * mirrors them to the left.
 */
const laurel = paired(
  times(6, (index) => turned(-22 - index * 17, path('M0 84q2-16 18-14q-2 14-18 14q12-2 18 8q-14 4-18-8', '#c9982f'))),
);
const shield = (color: string) =>
  edged('M0-78Q26-64 54-66V4Q54 48 0 72Q-54 48-54 4v-70Q-26-64 0-78', fade(lighter(color, 0.15), color), 4, '#c9982f');

/** The fallback for a university without a crest. */
export const plainCrest = () =>
  square(box(-100, -100, 200, 200, paper), laurel, shield('#1a6b7a'), at(0, -8, 0.78, MOTIFS.book(paper, GOLD)));

/** On a pale ground that fills the square, so that it can be cut round. */
export function crest(name: string): string {
  const { pick, roll } = dice(name);
  const color = darker(nth(COLORS, hash(name)), 0.32);
  const motif =
    MOTIFS[byWords(SUBJECTS, name) ?? pick(['mountain', 'wave', 'flame', 'tower', 'book', 'sprout'] as const)];
  const year = String(roll(1902, 1988));
  // Spreading the string splits it by code points, so a rare character is not cut in half. Nine
  // signs at 27 degrees span 216 degrees, which leaves the bottom of the ring free for the year.
  const signs = [...name].slice(0, 9);
  const forms = [
    [
      disc(0, 0, 94, color),
      ring(0, 0, 88, paper, 1.5),
      disc(0, 0, 56, paper),
      ...signs.map((sign, index) => turned((index - (signs.length - 1) / 2) * 27, words(sign, 0, -72, 21, paper))),
      words(year, 0, 72, 16, GOLD),
      at(0, 0, 0.78, motif(color, '#c9982f')),
    ],
    [
      laurel,
      shield(color),
      words(signs.slice(0, 2).join(''), 0, -45, 21, paper),
      line('M-52-28H52', '#c9982f', 2),
      at(0, 14, 0.66, motif(paper, GOLD)),
    ],
    [
      around(pick([6, 8, 12]), disc(0, -62, 31, color)),
      disc(0, 0, 76, color),
      ring(0, 0, 68, GOLD, 2.5),
      at(0, -12, 0.82, motif(paper, GOLD)),
      words(year, 0, 47, 17, paper),
    ],
    [
      ring(0, 0, 89, color, 7),
      ring(0, 0, 79, color, 1.5),
      at(0, -16, 0.92, motif(color, '#c9982f')),
      path('M-76 36H76l-9 15 5 15H-72l5-15z', color),
      words(signs.slice(0, 6).join(''), 0, 51, 19, paper),
    ],
  ];
  return square(box(-100, -100, 200, 200, paper), ...pick(forms));
}
