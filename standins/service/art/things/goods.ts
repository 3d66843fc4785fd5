// The objects of the shop. Each lies within -170 to 170 on a transparent background.
import { byWords, hash, nth } from '../dice.ts';
import { bear } from '../people/animals.ts';
import { scenery } from '../scenes/world.ts';
import {
  across,
  around,
  at,
  box,
  clipped,
  darker,
  disc,
  edged,
  fade,
  halo,
  lighter,
  line,
  oval,
  paired,
  path,
  ring,
  slant,
  sparkle,
  svg,
  times,
  turned,
  words,
} from '../svg.ts';
import { COLORS } from './badges.ts';
import { lighthouseFrame, neonFrame, sodaFrame, wreathFrame } from './frames.ts';
import { MOTIFS } from './motifs.ts';

/** `amount` is the number in the item's name, or 0. */
type Draw = (color: string, amount: number) => string[];

const INK = '#1c2340';
/**
 * GOLD and STEEL are gradient marks, not colours: use them as a fill or stroke, but don't pass
 * them to `mix`, `darker` or `lighter` or append an opacity.
 */
const GOLD = fade('#ffe9a3', '#f5a623');
const STEEL = slant('#ffffff', '#aab3cf');

/**
 * Sits at the lower right and ends at x = 148, inside the 170 limit. Add it after the object so
 * that it stays on top.
 */
const label = (text: string) => at(78, 112, 1, box(-70, -28, 140, 56, GOLD, 28), words(text, 0, 0, 31, '#5c3000'));

/**
 * Also stands in for any name that no row of `OBJECTS` matches. The lid is painted over the top of
 * the sides, and the final oval hides the point where the two halves of the bow meet.
 */
export const gift = (color: string): string[] => [
  path('M-104-20 0 10V146L-104 104z', fade(color, darker(color, 0.15))),
  path('M104-20 0 10V146L104 104z', fade(darker(color, 0.3), darker(color, 0.45))),
  path('M-118-52 0-14V26L-118-14z', lighter(color, 0.15)),
  path('M118-52 0-14V26L118-14z', darker(color, 0.15)),
  path('M0-88 118-52 0-14-118-52z', lighter(color, 0.42)),
  paired(path('M44-28 72-37V4L66 6V119L42 129V13l2-2z', GOLD), path('M44-28 72-37-46-74-74-65z', '#ffe08a')),
  paired(path('M0-56C20-150 116-128 76-78Q50-56 0-56', GOLD), path('M8-60C34-104 78-104 60-80Q42-64 8-60', '#c9770f')),
  oval(0, -58, 19, 15, '#ffd45e'),
];

/**
 * At a scale of 0.32 a stage of 1280 x 540 measures about 410 x 173, just enough to fill the
 * screen of 300 x 168; a smaller scale would leave a gap at the bottom.
 */
const monitor: Draw = () => [
  path('M-22 70h44l10 54h-64z', '#77809e'),
  box(-76, 118, 152, 14, STEEL, 7),
  box(-160, -112, 320, 192, STEEL, 14),
  clipped('M-150-102h300V66h-300z', at(0, -102, 0.32, scenery('城堡'))),
  at(116, -108, 1, box(-46, -26, 92, 52, '#00d3dd', 14), words('HD', 0, 0, 34, '#06282c')),
];

/**
 * The label is left out at 0 hours, which means that the name held no number. The blue arc covers
 * 240 of the 360 degrees whatever the hours are.
 */
const stopwatch: Draw = (_, hours) => [
  box(-26, -156, 52, 24, '#00d3dd', 8),
  box(-11, -136, 22, 30, '#77809e'),
  turned(42, box(-14, -140, 28, 30, '#77809e', 6)),
  disc(0, 0, 120, STEEL),
  disc(0, 0, 102, fade('#16337a', '#0b1230')),
  line('M0-78A78 78 0 1 1-68 39', slant('#4fe3ff', '#5b7bff'), 13),
  around(12, line('M0-96v5', '#fff9', 3)),
  at(0, 0, 0.95, MOTIFS.bolt('#ffd45e', 'none')),
  hours ? label(`${hours} 小时`) : '',
];

/**
 * Flames and fins come before the body, which hides their inner ends. The label is outside the
 * turned group and so stays level; it needs no check for 0, since `OBJECTS` sends only 30 hours or
 * more here.
 */
const rocket: Draw = (_, hours) => [
  turned(
    38,
    path('M-30 76Q-40 130 0 190Q40 130 30 76z', fade('#ffd45e', '#ff5a2c')),
    path('M-15 76Q-18 110 0 140Q18 110 15 76z', '#fff6d6'),
    paired(path('M44-6Q98 30 88 100L36 62z', fade('#ff6b5c', '#c92f45'))),
    box(-32, 60, 64, 22, '#59628a', 6),
    path('M0-176C70-110 62 10 40 66h-80C-62 10-70-110 0-176', across('#ffffff', '#eef1fa', '#9aa5c9')),
    path('M0-176Q32-146 44-104Q0-118-44-104Q-32-146 0-176', '#f0454f'),
    disc(0, -48, 31, '#59628a'),
    disc(0, -48, 23, slant('#bffaff', '#1f8ae0')),
    line('M0 20v64', '#e03a4a', 10),
  ),
  label(`${hours} 小时`),
];

const giftCard: Draw = (fallback, yuan) => {
  // Only the amounts 10 and 50 have fixed colours; 100, for example, keeps the colour derived from
  // the item's name.
  const color = { 10: '#14a0c9', 50: '#e8408a' }[yuan] ?? fallback;
  const card = (shade: string) => box(-146, -92, 292, 184, slant(lighter(shade, 0.2), darker(shade, 0.4)), 18);
  // From 50 up, two more cards are fanned out behind, the front one is nearly level and the crown
  // replaces the gamepad. An amount of 0 prints 礼遇 instead of a price.
  return [
    yuan >= 50 ? turned(-25, card('#e89a14')) + turned(-14, card('#8a45e8')) : '',
    turned(
      yuan >= 50 ? -2 : -10,
      card(color),
      path('M-20-92h70L-30 92h-70z', '#ffffff18'),
      box(-122, -68, 44, 33, GOLD, 7),
      at(76, -34, 0.85, MOTIFS[yuan >= 50 ? 'crown' : 'gamepad']('#fff', '#ffd45e')),
      words(yuan ? `¥${yuan}` : '礼遇', -124, 42, 66, '#fff', 'start'),
      words('礼品卡', 124, 58, 22, '#fffc', 'end'),
    ),
  ];
};

/**
 * The tilt wraps the placement, so the four keys turn together about the centre of the picture, as
 * one block. Each key is 102 wide at steps of 108, which leaves a gap of 6.
 */
const keycaps: Draw = () =>
  (
    [
      ['W', 0, -58, '#00c4d0'],
      ['A', -108, 50, '#e8eaf5'],
      ['S', 0, 50, '#ff7a94'],
      ['D', 108, 50, '#8f73f5'],
    ] as const
  ).map(([letter, x, y, color]) =>
    turned(
      -8,
      at(
        x,
        y,
        1,
        box(-51, -48, 102, 102, fade(darker(color, 0.12), darker(color, 0.45)), 18),
        box(-39, -46, 78, 74, fade(color, lighter(color, 0.4)), 14),
        words(letter, 0, -11, 40, INK),
      ),
    ),
  );

/**
 * Thirty keys in three rows of ten: key 13 is column 3 of row 1, at x = -60 and y = -29. Keys 0,
 * 7, 14, 21 and 28 take the item's colour. The row with the space bar is placed by hand at y = 29,
 * the next step of the same spacing.
 */
const keyboard: Draw = (color) => [
  turned(
    -12,
    box(-166, -62, 332, 138, '#59628a', 16),
    box(-166, -70, 332, 136, STEEL, 16),
    times(30, (key) => box(-153 + (key % 10) * 31, -58 + Math.floor(key / 10) * 29, 27, 25, key % 7 ? INK : color, 5)),
    box(-153, 29, 58, 25, INK, 5),
    box(-91, 29, 182, 25, color, 5),
    box(95, 29, 58, 25, INK, 5),
  ),
];

const mouse: Draw = (color) => [
  turned(
    22,
    path('M0-130C70-130 80-70 80 20S50 136 0 136-80 110-80 20-70-130 0-130', STEEL),
    line('M0-128V-14M-78-20Q0 0 78-20', '#77809e', 4),
    box(-11, -98, 22, 50, color, 11),
    line('M-58 70Q0 140 58 70', color, 7),
  ),
];

/**
 * One outline serves as both clip and border, so the two cannot drift apart. Variant 7 shifts the
 * hour of the scene and, being odd, also mirrors it.
 */
const mousePad: Draw = (color, amount) => {
  const outline = 'M-146-96h292q16 0 16 16V80q0 16-16 16h-292q-16 0-16-16V-80q0-16 16-16';
  return [
    turned(-9, clipped(outline, at(-30, -100, 0.37, scenery('永劫无间', 7))), line(outline, '#00d3dd', 6)),
    at(104, 52, 0.44, oval(8, 20, 100, 140, '#0005'), ...mouse(color, amount)),
  ];
};

/**
 * The handle is drawn before the body, which covers its two ends. The smaller oval lies inside the
 * rim and leaves it visible as a pale ring.
 */
const mug: Draw = () => [
  line('M-50-112q-16-16 0-30t0-28M4-112q-16-16 0-30t0-28', '#ffffff66', 8),
  line('M70-40C160-56 156 84 66 72', '#3f4fa8', 24),
  path('M-112-76H80V96Q80 136-16 136T-112 96z', across('#6678e0', '#4657bd', '#28327a')),
  oval(-16, -76, 96, 24, '#eef1fa'),
  oval(-16, -73, 84, 16, '#6b3f2a'),
  at(-20, 40, 1.05, MOTIFS.owl('#fff6e8', '#ffc53c')),
  line('M-96-36V84', '#fff4', 7),
];

const plush: Draw = () => [
  paired(at(66, 44, 1, turned(-38, oval(0, 0, 23, 44, '#b0703f')))),
  at(0, -62, 1.28, bear('#cf8f58')),
  oval(0, 78, 42, 44, '#fff0d9'),
  paired(disc(62, 118, 35, '#cf8f58'), oval(62, 123, 17, 15, '#fff0d9'), edged('M0 24 36 8v34z', '#f0454f', 6)),
  disc(0, 24, 10, '#c92f45'),
  at(0, -140, 0.52, MOTIFS.crown('#ffd45e', '#f5a623')),
];

/**
 * The band ends behind the ear cups, so the cups must come later. The microphone arm is not
 * mirrored and hangs from the left cup alone.
 */
export const headset = (color: string): string[] => [
  line('M-108 30C-136-176 136-176 108 30', '#aab3cf', 16),
  line('M-84-78C-46-138 46-138 84-78', color, 30),
  line('M-116 90Q-104 146-30 142', '#77809e', 8),
  box(-44, 129, 42, 26, color, 13),
  paired(
    box(62, -12, 44, 126, '#3a4266', 22),
    box(88, -2, 52, 106, fade(lighter(color), darker(color)), 25),
    line('M122 28v46', '#bffaff', 6),
  ),
];

/**
 * The four buttons keep the first four of `COLORS` for every item; `color` only tints the shoulder
 * keys and the rings of the sticks.
 */
export const controller = (color: string): string[] => [
  paired(box(56, -98, 62, 30, color, 12)),
  path('M-84-84H84C150-84 190 108 122 108Q94 108 62 52H-62Q-94 108-122 108C-190 108-150-84-84-84', STEEL),
  line('M-112-28h52M-86-54v52', INK, 17),
  at(
    88,
    -28,
    1,
    times(4, (index) => turned(index * 90, disc(0, -23, 11, nth(COLORS, index)))),
  ),
  paired(disc(38, 16, 22, INK), ring(38, 16, 14, color, 4)),
];

const shirt: Draw = (color) => [
  edged(
    'M-40-124Q0-96 40-124L104-102 156-24 106 6 84-26V134H-84V-26L-106 6-156-24-104-102z',
    slant(lighter(color, 0.15), darker(color)),
    8,
  ),
  line('M-40-122Q0-66 40-122', '#fff', 9),
  at(0, 0, 0.9, MOTIFS.gamepad('#fff', '#ffd45e')),
];

/**
 * Twelve discs centred 80 from the middle reach out to 102, past the gold disc of 86, and so form
 * the scalloped edge.
 */
const medal: Draw = (color) => [
  paired(path('M30-156h66L24-20h-56z', fade(color, darker(color)))),
  at(
    0,
    44,
    1,
    around(12, disc(0, -80, 22, '#e8961c')),
    disc(0, 0, 86, GOLD),
    disc(0, 0, 66, darker(color)),
    at(0, 0, 0.9, MOTIFS.crown('#fff', '#ffd45e')),
  ),
];

/**
 * The stickers stand 120 degrees apart, and turning each motif back by 112 leaves slight tilts of
 * 0, 8 and 16 degrees instead of upside-down pictures.
 */
const stickers: Draw = () =>
  (['planet', 'owl', 'flame'] as const).map((motif, index) =>
    turned(
      index * 120,
      at(
        0,
        -72,
        1,
        disc(0, 0, 80, '#fff'),
        disc(0, 0, 71, nth(COLORS, index + 2)),
        turned(index * -112, MOTIFS[motif]('#fff', '#ffd45e')),
      ),
    ),
  );

/**
 * The two arcs cut half-round notches into the short sides. The seven dashes, 20 apart from y =
 * -66, form the tear line in a single path.
 */
const ticket: Draw = (color) => [
  turned(
    -14,
    edged(
      'M-150-76h300v52a24 24 0 0 0 0 48v52h-300V24a24 24 0 0 0 0-48z',
      slant(lighter(color, 0.25), darker(color)),
      10,
    ),
    line(
      times(7, (index) => `M62 ${-66 + index * 20}v10`),
      '#fffa',
      4,
    ),
    at(-34, 0, 1.05, MOTIFS.bolt('#fff', '#ffd45e')),
    sparkle(96, 0, 20, '#ffd45e'),
  ),
];

/**
 * Some patterns overlap, so keep the narrow rows above the wide ones: 鼠标垫 also matches 鼠标, and 礼品卡
 * also matches 卡. The number counts as hours for 加速, where 30 switches from the stopwatch to the
 * rocket.
 */
const OBJECTS: [RegExp, Draw][] = [
  [/屏幕|显示器/, monitor],
  [/加速/, (color, hours) => (hours >= 30 ? rocket : stopwatch)(color, hours)],
  [/礼品卡|点卡|充值/, giftCard],
  [/键帽/, keycaps],
  [/键盘/, keyboard],
  [/鼠标垫|桌垫/, mousePad],
  [/鼠标/, mouse],
  [/杯/, mug],
  [/玩偶|公仔|抱枕/, plush],
  [/耳机/, headset],
  [/手柄/, controller],
  [/T ?恤|衣|队服/, shirt],
  [/徽章|勋章/, medal],
  [/贴纸|表情/, stickers],
  [/券|卡/, ticket],
];

const FRAMES: [RegExp, () => string][] = [
  [/霓虹/, neonFrame],
  [/灯塔/, lighthouseFrame],
  [/汽水/, sodaFrame],
];

/**
 * Avatar frames are handled first because they are drawn from 0 to 400, while all objects are
 * centred on the origin and need the shifted view. A frame name without its own design gets a
 * wreath.
 */
export function goods(name: string): string {
  const color = nth(COLORS, hash(name));
  if (name.includes('头像框')) return svg(400, 400, [byWords(FRAMES, name)?.() ?? wreathFrame(name, color)]);
  const draw = byWords(OBJECTS, name) ?? gift;
  // The shadow comes first, under the object. Only the first run of digits is read, so a name with
  // 80 小时 passes 80 and one without digits passes 0.
  const content = [
    oval(0, 152, 170, 26, halo('#000000')),
    ...draw(color, Number(/\d+/.exec(name)?.[0] ?? 0)),
    sparkle(-156, -140, 14, '#ffe9a3'),
    sparkle(168, -40, 9, '#bffaff'),
  ];
  return svg(400, 400, content, [-200, -200, 400, 400]);
}
