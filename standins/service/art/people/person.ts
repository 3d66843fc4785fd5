// A person from parts. The face lies around the origin, 100 wide; the body ends at y = 260.
import { dice, nth } from '../dice.ts';
import {
  at,
  box,
  clipped,
  darker,
  disc,
  edged,
  fade,
  flipped,
  lighter,
  line,
  mix,
  oval,
  paired,
  path,
  ring,
  times,
  turned,
} from '../svg.ts';

export type Gender = 'male' | 'female' | 'unknown';

const INK = '#2a1c33';
const FACE = 'M-48-10C-48-70 48-70 48-10C48 24 38 44 11 57Q0 62-11 57C-38 44-48 24-48-10z';
const BODY = 'M-16 72C-26 84-58 84-72 102C-86 122-92 190-96 260H96C92 190 86 122 72 102C58 84 26 84 16 72Q0 92-16 72';

/**
 * Middle part of a path: it runs from -56, 22 over the top at y -74 to 56, 22. A front that uses
 * it must move to -56, 22 first and then draw the fringe back from right to left.
 */
const CROWN = 'C-68-50-36-74 0-74S68-50 56 22';
const BLUNT = `M-56 22${CROWN}L46 34Q49 6 42-8L30-6 27-20 22-5H-8L-12-22-17-5-42-8Q-49 6-46 34z`;
const SWEPT = `M-56 22${CROWN}L46 36C50 0 34-14 24-38C14-16-14-4-42 0Q-47 14-45 36z`;
const PARTED = `M-56 22${CROWN}L44 42C50 0 16-8 0-44C-16-8-50 0-44 42z`;
const WISPY = `M-56 22${CROWN}L45 38Q48 4 38-16Q34-6 24-3Q26-16 20-28Q14-6-2 0Q2-14-4-28Q-12-8-28-3Q-28-12-34-20Q-48 4-45 38z`;
const NAPE = 'M-54-10H54Q56 34 30 48h-60Q-56 34-54-10';
/**
 * Takes the right half of a hairdo. Halves that meet in the middle start at x -1, so they overlap
 * their mirror image and leave no gap.
 */
const both = (half: string) => (fill: string) => paired(path(half, fill));

/**
 * The front is bare path data because person() draws it twice, as a shadow on the face and as the
 * hair itself; the back is a function because it only needs a fill.
 */
type Hair = [front: string, back?: (fill: string) => string];

/**
 * Keep 7 entries here and in SHORT_HAIR, or another number without a factor in common with the 11
 * hair colours: within one list, hairdo and colour then repeat together only after 77 seeds.
 */
const LONG_HAIR: Hair[] = [
  [BLUNT, both('M-1-40H56C70 20 66 90 76 150Q40 166-1 150z')],
  [SWEPT, both('M-1-40H56C74 10 72 56 48 68Q20 72-1 60z')],
  [WISPY, both('M40-58C96-78 104-10 94 40Q88 90 104 122C56 104 58 50 60 0zM-1 0h54Q54 40-1 50z')],
  [PARTED, both('M-1-40H56C76 0 60 24 76 50S66 90 82 116Q76 156-1 150z')],
  [WISPY, (fill) => path(NAPE, fill) + paired(disc(48, -62, 24, fill))],
  [SWEPT, (fill) => path(NAPE, fill) + path('M20-66C70-112 110-50 90 10Q80 60 96 96C48 76 56 20 50-20z', fill)],
  [PARTED, (fill) => path(NAPE, fill) + disc(0, -80, 25, fill)],
];

const SHORT_HAIR: Hair[] = [
  [
    'M-50 12L-60-16-54-20-64-42-48-44-48-66-28-62-16-82 0-70 20-82 28-66 50-66 48-48 64-38 55-22 59-12 50 12 43-12 34-4 28-24 14-4 8-26-8-2-14-24-30-4-34-20-43-8z',
  ],
  [
    'M-49 10C-60-20-58-46-42-56C-36-80 10-88 46-70L39-63C60-50 58-16 49 10L44-4Q42-22 32-32C10-22-16-24-34-34Q-43-20-44-4z',
  ],
  [
    'M-51 14C-72-46-34-76 0-74C36-78 72-44 51 14L44-8 36-2Q28-12 26-24Q18-6 2-2Q8-12 6-24Q-6-6-24-3Q-18-12-20-20Q-30-8-44-6z',
  ],
  ['M-51 12C-72-44-32-80 6-72C44-78 68-40 51 12L44-8Q22-10 14-42Q8-10-14-4Q-10-12-12-16Q-26-4-44-6z'],
  [
    'M-49 8a16 16 0 0 1-9-28a18 18 0 0 1 8-30a20 20 0 0 1 30-18a24 24 0 0 1 40 0a20 20 0 0 1 30 18a18 18 0 0 1 8 30a16 16 0 0 1-9 28L43-14a13 13 0 0 1-22-6a14 14 0 0 1-22 0a14 14 0 0 1-22 0a12 12 0 0 1-20 6z',
  ],
  ['M-49 6C-58-40-40-68 0-68S58-40 49 6L44-6 40-28Q0-38-40-28L-44-6z'],
  [WISPY, (fill) => path('M-54-10H54L62 44 48 38 46 56 20 48h-40L-46 56-48 38-62 44z', fill)],
];

const HAIR_COLORS = [
  '#2f2a45',
  '#8a5238',
  '#f08fb0',
  '#3a3f73',
  '#f5d070',
  '#54342f',
  '#9fc0f5',
  '#c9523a',
  '#33303a',
  '#8a6be0',
  '#3f9aa8',
];
const SKINS = ['#ffe0cc', '#fcd2b3', '#ffe6d6', '#f2c19c', '#ffdabf'];
/**
 * person() counts on 9 entries: it rolls 0 to 8 and moves on by 4 for each shot, which visits all
 * 9 before one returns.
 */
const CLOTHES = ['#f5f2f0', '#33385c', '#ff6b6b', '#3f8cf0', '#ffc53c', '#ff8a45', '#a584f0', '#ff9ec0', '#24262f'];

const OUTFITS: ((cloth: string, trim: string) => string)[] = [
  // Hoodie
  (cloth) =>
    path('M-20 64C-62 62-62 104 0 116C62 104 62 62 20 64Q18 86 0 94Q-18 86-20 64', darker(cloth, 0.18)) +
    paired(line('M14 110q4 20 1 40', lighter(cloth, 0.75), 3)),
  // Team jersey
  (_, trim) =>
    paired(path('M40 85Q62 90 72 102L82 128Q54 116 40 85', trim), line('M19 74 0 100', trim, 7)) +
    path('M-66 150 0 172 66 150v16L0 188-66 166z', trim) +
    disc(34, 130, 8, trim),
  // Open jacket
  (cloth, trim) =>
    path('M-18 76Q0 96 18 76L30 260h-60z', trim) +
    paired(edged('M19 70 44 88 34 108l8 8-18 36z', darker(cloth, 0.22), 3)),
  // Scarf
  (_, trim) =>
    path('M10 90h28l6 84H14z', darker(trim, 0.15)) +
    path('M-28 62Q0 78 28 62Q46 74 38 94Q0 116-38 94Q-46 74-28 62', trim) +
    line('M-30 82Q0 98 30 82M16 156h24', darker(trim, 0.25), 3),
  // Collar and tie
  (_, trim) =>
    path('M-6 94H6l6 60L0 168l-12-14z', trim) + paired(edged('M17 68 32 84 20 108 1 92z', '#fff', 2, '#d9dcea')),
  // Crossed collar
  (_, trim) =>
    line('M-19 74 6 112', '#fff', 9) + line('M19 74Q6 130-60 176', '#fff', 9) + line('M27 79Q14 138-60 186', trim, 8),
];

const band = (color: string) =>
  line('M-58 0C-72-100 72-100 58 0', color, 8) +
  paired(box(48, -12, 21, 44, color, 10), line('M63 0v20', '#4fe3ff', 4));
const microphone = line('M-58 28Q-52 50-24 48', INK, 3) + oval(-22, 48, 6, 4.5, INK);

const cap = (color: string) =>
  path('M-60-26C-62-100 62-100 60-26z', color) +
  path('M-62-26Q0-56 62-26Q72-12 58-14Q0-34-58-14Q-72-12-62-26', darker(color)) +
  disc(0, -58, 8, '#fff');
const beanie = (color: string) =>
  disc(0, -88, 12, lighter(color, 0.6)) +
  path('M-58-30C-60-100 60-100 58-30z', color) +
  line('M-54-28Q0-48 54-28', darker(color, 0.18), 17);

/**
 * The two empty entries leave some shots without an accessory. cap and beanie must stand here as
 * themselves, not wrapped in another function, since person() compares by identity to trim the
 * hair.
 */
const EXTRAS: ((color: string, long: boolean) => string)[] = [
  (color, long) => (long ? paired(edged('M22-72 50-98 54-54z', '#ffb3cd', 7, color)) : '') + band(color) + microphone,
  () => '',
  () =>
    paired(ring(22, 14, 17, '#5c4a6b', 2.5), disc(22, 14, 16, '#fff3'), line('M39 10l9-4', '#5c4a6b', 2.5)) +
    line('M-5 12q5-4 10 0', '#5c4a6b', 2.5),
  cap,
  (color, long) =>
    long
      ? at(
          38,
          -40,
          1,
          times(5, (index) => turned(index * 72, disc(0, -8, 6.5, '#fff'))),
          disc(0, 0, 5, '#ffc53c'),
        )
      : ring(49, 25, 4, color, 2.5),
  beanie,
  () => '',
];

function face(mood: number, iris: string, brow: string, long: boolean): string {
  const tall = long ? 10.5 : 8.5;
  // Only the right eye, so that a wink can show it alone. The lid rises with the eye's height to
  // stay on its edge: its line starts at y 8.5 when tall is 10.5, and at 10.5 when tall is 8.5.
  const open =
    oval(22, 15, 10, tall - 1, '#fff') +
    oval(21, 15, 7.2, tall, fade(INK, iris, lighter(iris))) +
    oval(21, 14, 3.4, tall / 2, INK) +
    line(`M11 ${19 - tall}Q22 ${10 - tall} 33 ${21 - tall}${long ? 'l3-3' : ''}`, INK, 3.2);
  const shut = line('M12 17Q22 7 32 17', INK, 3.2);
  // Called with the centre of either eye, so that both get their large highlight on the left;
  // mirroring would swap the two spots in one eye.
  const shine = (x: number) => disc(x - 2.5, 11, 2.6, '#fff') + disc(x + 3, 19, 1.2, '#fffc');
  const smile = line('M-8 40Q0 47 8 40', '#a8454f', 2.4);
  const laugh = path('M-10 38Q0 41 10 38Q8 51 0 51T-10 38', '#a83a4a') + oval(0, 47.5, 5, 3, '#ff8f9a');
  const calm = paired(open) + shine(21) + shine(-21);
  return (
    paired(oval(31, 31, 9, 5, long ? '#ff7a8a55' : '#ff7a6a30'), line('M12-3Q22-8 33-3', brow, long ? 2 : 3.4)) +
    line('M1 28l-2 3', '#c9836b', 2) +
    nth(
      [
        calm + smile,
        open + shine(21) + flipped(shut) + laugh,
        calm + laugh,
        paired(shut) + laugh,
        calm + line('M-6 43Q3 45 9 39', '#a8454f', 2.4),
      ],
      mood,
    )
  );
}

/**
 * The same stroke twice: the darker one is 4 wider, which leaves an outline of 2 on either side.
 */
const sleeve = (d: string, cloth: string) => line(d, darker(cloth, 0.3), 37) + line(d, cloth, 33);

/** What the hands do. */
export const POSES = {
  rest: () => '',
  // The hands come after the controller so that they grip it. Segments such as h0 have no length;
  // SVG paints them as dots only if the line's caps are round or square.
  gamepad: (cloth, skin) =>
    paired(sleeve('M78 214 46 180', cloth)) +
    path(
      'M-26 140h52C48 140 58 190 38 190Q28 190 18 176h-36Q-28 190-38 190C-58 190-48 140-26 140',
      fade('#fff', '#c9cee0'),
    ) +
    line('M-30 157h14M-23 150v14', INK, 4) +
    line('M17 160h0M27 152h0', '#ff5a7a', 7) +
    paired(oval(45, 174, 12, 16, skin), line('M42 168l-8-5', skin, 9)),
  drink: (cloth, skin) =>
    sleeve('M-80 214-50 166', cloth) +
    line('M-30 112l6-30', '#ff5a7a', 5) +
    path('M-54 110h44l-6 66h-32z', fade('#fff1dc', '#d9a06b')) +
    box(-57, 105, 50, 8, '#fff', 4) +
    line('M-41 168h0m9 1h0m9-2h0m-4-8h0m-10 1h0', '#54342f', 6) +
    oval(-53, 148, 11, 16, skin) +
    line('M-52 137h16M-52 145h19M-52 153h16', skin, 7.5),
  victory: (cloth, skin) =>
    sleeve('M92 200 78 124', cloth) +
    line('M68 86 58 56M79 84l5-31', skin, 9.5) +
    box(60, 78, 31, 34, skin, 13) +
    line('M65 97l13-3M82 84v8', darker(skin, 0.2), 1.8),
} satisfies Record<string, (cloth: string, skin: string) => string>;

/** Hair, skin and eyes follow from the seed alone; clothes and expression change with the shot. */
export function person(seed: number, gender: Gender, shot = 0, pose: keyof typeof POSES = 'rest'): string {
  // The order of the draws matters: skin, iris, cloth, trim, extra, outfit, mood. A new draw in
  // between changes what comes after it for existing seeds. The shot is added to the results, not
  // to the seed, so a person keeps skin and eyes from shot to shot.
  const own = dice(seed);
  const long = gender === 'unknown' ? seed % 2 === 0 : gender === 'female';
  // Lists of coprime lengths, indexed by the seed, make consecutive seeds look different.
  const [front, back] = nth(long ? LONG_HAIR : SHORT_HAIR, seed);
  const hair = nth(HAIR_COLORS, seed);
  const skin = own.pick(SKINS);
  const iris = own.pick(['#a8623a', '#3f8cd9', '#8a5cd9', '#2fa88a', '#c9772f']);
  const cloth = nth(CLOTHES, own.roll(0, 8) + shot * 4);
  // An offset of 1 to 7 in a list of 9 cannot come back to the cloth itself: cloth 7 and offset 5
  // give 12 % 9 = 3.
  const trim = nth(CLOTHES, CLOTHES.indexOf(cloth) + own.roll(1, 7));
  // Turns the head about the chin, y 50 of the face, which lands at y 55. Back hair and face go
  // through this separately, since neck and body are painted between them, yet they get the same
  // angle.
  const tilt = (...parts: string[]) => at(0, 55, 1, turned(nth([-4, 6, -7, 3], seed + shot), at(0, -50, 1, ...parts)));
  const shadow = mix(skin, '#c9605c', 0.3);
  const extra = nth(EXTRAS, own.roll(0, 6) + shot);
  // Cuts off the hair above y -30, where the hat sits; a bun at y -80 would otherwise stick out.
  const underHat = (hairdo: string) =>
    extra === cap || extra === beanie ? clipped('M-120-30h240v200h-240z', hairdo) : hairdo;
  // Later parts cover earlier ones: back hair, neck, body, outfit, head, hands. The shadow on the
  // forehead is the front hair again, 5 lower and clipped to the face. Appending 99, 88 or 66 sets
  // the opacity, which needs six-digit hex colours from mix, darker and lighter. A trim in the
  // first, nearly white colour is replaced by a dark one for accessories only.
  return [
    tilt(underHat(back?.(fade(darker(hair, 0.1), darker(hair, 0.3))) ?? '')),
    box(-15, 40, 30, 64, fade(shadow, shadow, skin, skin)),
    path(BODY, fade(cloth, darker(cloth, 0.22))),
    paired(line('M62 140q4 60 2 120', `${darker(cloth, 0.5)}66`, 2.5)),
    nth(OUTFITS, own.roll(0, 5) + shot)(cloth, trim),
    tilt(
      paired(oval(48, 14, 7, 11, mix(skin, shadow, 0.5))),
      path(FACE, skin),
      clipped(FACE, at(0, 5, 1, path(front, `${shadow}99`))),
      face(own.roll(0, 4) + shot, iris, darker(hair, 0.4), long),
      underHat(edged(front, fade(lighter(hair, 0.12), hair, darker(hair, 0.12)), 1.6, darker(hair, 0.2))),
      line('M-38-42q8-12 20-15M-8-59h8', `${lighter(hair, 0.6)}88`, 4.5),
      extra(trim === CLOTHES[0] ? '#33385c' : trim, long),
    ),
    POSES[pose](cloth, skin),
  ].join('');
}
