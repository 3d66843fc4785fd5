// Scenes of open country.
import {
  at,
  box,
  dashed,
  disc,
  edged,
  fade,
  faint,
  glow,
  halo,
  line,
  oval,
  paired,
  path,
  times,
  turned,
} from '../svg.ts';
import {
  birds,
  cloud,
  hills,
  LAMP,
  mist,
  peaks,
  pine,
  pineFrame,
  type Stage,
  sky,
  specks,
  tree,
  treeline,
  wanderer,
  water,
} from './stage.ts';

/** Three lanes run through a wooded valley to a crystal. */
export function valley(stage: Stage): string[] {
  const { tone, roll } = stage;
  // Spans y = -46 to 4 around its glow. The translucent white over the left half makes the lit
  // face, so one colour is enough for a gem.
  const gem = (color: string) =>
    glow(0, -20, 70, color) + path('M0-46 15-20 0 4-15-20z', color) + path('M0-46V4L-15-20z', '#fffa');
  // Light comes from the left: the second path repeats the right half of the outline in a darker
  // tone, so a change to the tower's shape has to be made in both. The gem on top takes the same
  // colour as the banner.
  const tower = (x: number, y: number, size: number, color: string) =>
    at(
      x,
      y,
      size,
      oval(0, 0, 34, 8, '#0004'),
      path('M-24 0l8-16 4-56-8-8v-14l10 6h20l10-6v14l-8 8 4 56 8 16z', tone('#c9c6d6')),
      path('M2-88h8l10-6v14l-8 8 4 56 8 16H2z', tone('#7d7a9c')),
      path('M-7-68H7v30l-7-6-7 6z', color),
      at(0, -96, 0.7, gem(color)),
    );
  // Kept in one variable so that the middle lane and the side lanes match; it starts hazier at the
  // far end.
  const lane = fade(tone('#f0dca6', 0.4), tone('#d9b577'));
  // Each pine stands 7 lower than the one before, is 0.04 larger and 0.07 nearer in tone. The
  // depth runs from 0.2 to -0.36, and later trees overlap earlier ones, as nearer ones should.
  const grove = (x: number, y: number) =>
    times(9, (index) =>
      pine(x + roll(-46, 46), y + index * 7, 0.4 + index * 0.04, tone('#1c7358', 0.2 - index * 0.07)),
    );
  // The river is painted before the lanes, so they cross it. The beam grows from clear at the top
  // to its strongest at y = 250, inside the crystal, which spans 139 to 264 and hides the beam's
  // end while floating just above its base at 270. The towers grow from 0.7 at y = 340 to 1.3 at
  // 480, in step with the distance.
  return [
    sky(stage, stage.pick([-250, 260]), 74, 34),
    peaks(stage, 300, 220, '#5d6fa8', 0.45, true),
    treeline(stage, 304, 30, tone('#24735f', 0.42)),
    hills(stage, 306, 5, '#5cb85f', 0.2),
    path('M-660 400Q-300 350 0 385T660 370v26Q300 450 0 410T-660 436z', tone('#6fe0f0', 0.2)),
    path('M-6 300C-20 380-50 460-56 540H56C40 460 14 380 6 300z', lane),
    paired(path('M10 302C260 310 420 400 430 540H320C340 420 220 326 10 310z', lane)),
    grove(-150, 395),
    grove(150, 400),
    path('M-14 250-40-120h80L14 250z', fade('#7ff0ff00', '#7ff0ff70')),
    path('M-80 312l18-22h20l10-20h64l10 20h20l18 22z', tone('#a9acc9', 0.2)),
    paired(path('M44 292q26-40 8-84q34 36 14 84z', tone('#c9c6d6', 0.2))),
    at(0, 254, 2.5, gem('#4fe3ff')),
    tower(-215, 340, 0.7, '#4fe3ff'),
    tower(225, 344, 0.7, '#4fe3ff'),
    tower(-300, 480, 1.3, '#ff6b81'),
    tower(76, 500, 1.2, '#ff6b81'),
    pineFrame(stage),
    specks(stage, 24, 330, 520, '#d6fff0aa', 3),
  ];
}

/** Parachutes come down over wheat, a barn and a water tower. */
export function dropZone(stage: Stage): string[] {
  const { tone, roll } = stage;
  // Canopy, cords and figure swing together around the origin by up to 14 degrees, so the cords
  // still meet at the figure. Depth is separate from size: a small chute needs a higher one to
  // look far away.
  const chute = (x: number, y: number, size: number, color: string, depth: number) =>
    at(
      x,
      y,
      size,
      turned(
        roll(-14, 14),
        line('M-58 0 0 76 58 0M-20 0 0 76 20 0', tone('#ffffff', depth), 1),
        path('M-60 2C-56-62 56-62 60 2Q40-10 20 0Q0-12-20 0Q-40-10-60 2', tone(color, depth)),
        path('M0-46Q20-36 20 0Q0-12-20 0Q-20-36 0-46', tone('#fff6e6', depth)),
        disc(0, 74, 5, tone('#2b2f45', depth)),
        line('M-9 66l9 17 9-17M0 82v10l-5 14M0 92l7 13', tone('#2b2f45', depth), 5),
      ),
    );
  // The 70 stalks reach from x = -650 to 661 and are rooted at 545, below the picture. The minus
  // sign before the last roll also separates the numbers, so that roll must not be negative.
  const stalks = times(70, (index) => `M${-650 + index * 19} 545q${roll(-4, 4)}-30 ${roll(2, 16)}-${roll(36, 76)}`);
  // The wheat is one string drawn twice, so the ears lie exactly on their stalks. Its dash list
  // has an odd number of values and is therefore repeated: a dot at the root, out of view, a gap
  // up to 40, then a line from 40 to 110. Only the upper end of a stalk turns gold, and one
  // shorter than 40 gets no ear. The largest chute follows the three small ones, which keeps it in
  // front.
  return [
    sky(stage),
    line('M-660 130-270 84M-660 142-270 94', '#fff5', 4),
    at(
      -220,
      84,
      0.9,
      path('M-60 6l-8-30h10l18 20 76-8q26 0 30 8q-6 10-30 12L10 11-18 34h-12l12-21z', tone('#39425e', 0.25)),
    ),
    peaks(stage, 350, 130, '#5f7fa0', 0.55),
    hills(stage, 352, 14, '#5d9a5a', 0.4),
    times(12, (index) => tree(stage, -620 + index * 110 + roll(-30, 30), 398, roll(4, 7) / 10, '#4f9150', 0.25)),
    hills(stage, 396, 6, '#eab84a', 0.1),
    path('M70 400C0 430-150 460-210 540H-60C-40 470 50 436 86 400z', tone('#f7e3b0', 0.1)),
    at(
      150,
      420,
      1,
      path('M-50 0v-48l34-30 34 30V0z', tone('#c9523f')),
      box(18, -48, 84, 48, tone('#8f3530')),
      edged('M-16-78h84l38 32H18z', tone('#474a66'), 3),
      box(-28, -32, 24, 32, tone('#3a2230')),
      dashed('M34-28h60', LAMP, 9, '3 21'),
    ),
    at(
      -250,
      412,
      1,
      line('M-22 0l8-80M22 0l-8-80M-20-10l36-30h-32l30-36', tone('#474a66'), 3),
      path('M-24-78v-36l24-16 24 16v36z', tone('#d5dae3')),
      path('M6-78v-48l18 12v36z', '#0003'),
    ),
    chute(300, 130, 0.4, '#3fa9f5', 0.3),
    chute(-140, 230, 0.5, '#ffc93c', 0.2),
    chute(150, 240, 0.34, '#62d68b', 0.3),
    chute(10, 170, 1.25, '#ff5a3c', 0),
    line(stalks, tone('#b97c26', -0.3), 3),
    dashed(stalks, tone('#ffd970'), 7, '0 40 30'),
  ];
}

/** A ship leaves a canyon under a ringed planet. */
export function canyon(stage: Stage): string[] {
  const { tone, roll } = stage;
  // The shaded path follows the same right edge as the rock, from the flat top at -120 to the foot
  // at 10, so both must change together. Its shade and the sunlit strata are translucent and let
  // the toned rock show through.
  const mesa = (x: number, y: number, size: number, depth: number) =>
    at(
      x,
      y,
      size,
      path('M-90 10l36-50 6-70 12-10h62l12 14 6 62 46 54z', fade(tone('#e0703f', depth), tone('#9c3f3a', depth))),
      path('M10-120h16l12 14 6 62 46 54H24L6-50z', `${stage.shade}48`),
      line('M-46-96h60M-30-78h68M-50-54h40', `${stage.sun}30`, 3),
    );
  // The ring is an open line that starts and ends at the planet's rim and passes in front, so the
  // rest seems to lie behind it. The river comes after the plain but before the three large mesas,
  // which can cover its banks. Their depth falls from 0.1 to -0.2, and the last is nearly a
  // silhouette. The rock ledge and its three figures close the picture at the front.
  return [
    sky(stage, -330, 230, 24),
    at(
      90,
      130,
      1,
      disc(0, 0, 104, fade(stage.sun, `${stage.sky[2]}aa`, `${stage.sky[1]}30`)),
      turned(-18, line('M-102-18C-260 10-150 40 0 34S260-6 102-20', `${stage.sun}bb`, 9)),
    ),
    times(7, (index) => mesa(-600 + index * 200 + roll(-40, 40), 370, roll(6, 11) / 10, 0.6)),
    hills(stage, 372, 6, '#e59a5c', 0.35),
    path('M20 372C-90 410 130 430-40 540H130C230 430-40 412 36 372z', tone('#63e6e0', 0.25)),
    mesa(-330, 470, 2.2, 0.1),
    mesa(370, 480, 2, 0.05),
    mesa(-600, 500, 2.6, -0.2),
    at(
      -50,
      236,
      1.1,
      turned(
        -14,
        path('M-56-6-260 0-56 10z', '#8ff6ff70'),
        glow(-60, 2, 46, '#8ff6ff'),
        path('M-58-10l-10-26h16l26 22 56-2 44 18-20 12-112 2z', tone('#eef1f8')),
        path('M-58 4H72L54 14 6 16-30 40h-22l14-24h-20z', tone('#525b80')),
        path('M22-12h10L56-2H26z', '#4fe3ff'),
      ),
    ),
    path('M-660 540V470l300 10 150-22 190 6 26 22-16 54z', tone('#6b2a30', -0.6)),
    wanderer(-130, 462, 1, tone('#30203a', -0.7), '#ffc93c'),
    wanderer(-86, 464, 1.2, tone('#30203a', -0.7), '#ff5a4c'),
    wanderer(-42, 465, 0.95, tone('#30203a', -0.7), '#4fe3ff'),
  ];
}

export function farm(stage: Stage): string[] {
  const { tone, roll } = stage;
  // The furrows are 56 apart at y = 424 and 120 apart at 560, which gives the field its
  // perspective. The seventh, with index 6, is upright at x = 0, and six spread out on either
  // side.
  const rows = times(13, (index) => `M${(index - 6) * 56} 424L${(index - 6) * 120} 560`);
  // One blade pointing up from the hub at the origin. It is built once and turned to 24, 114, 204
  // and 294 degrees, so the pivot must stay at 0, 0.
  const sail = path('M2-12h18v-66H2z', tone('#fff6e6', 0.1)) + line('M0 0v-80', tone('#6b4430'), 3);
  // The furrows are drawn three times from one string: as soil, as leaves every 32 and as orange
  // dots every 64. Since 64 is twice 32, each orange dot sits on every second tuft; changing one
  // spacing means changing the other. The trees alternate sides from 220 outwards and leave the
  // middle to the house.
  return [
    sky(stage),
    peaks(stage, 320, 140, '#6f93b8', 0.55),
    hills(stage, 310, 22, '#6fc26a', 0.38),
    at(
      150,
      360,
      1.15,
      path('M-30 0l12-104h36L30 0z', tone('#f3e6cf', 0.1)),
      path('M4-104h14L30 0H8z', '#0002'),
      path('M-24-102 0-132l24 30z', tone('#c9523f', 0.1)),
      at(
        0,
        -102,
        1,
        times(4, (index) => turned(index * 90 + 24, sail)),
        disc(0, 0, 6, tone('#6b4430')),
      ),
    ),
    hills(stage, 364, 10, '#8fd45c', 0.1),
    times(8, (index) =>
      tree(
        stage,
        (index % 2 ? 1 : -1) * (220 + index * 52),
        roll(385, 402),
        roll(9, 14) / 10,
        stage.pick(['#4fae54', '#f7a3c0', '#7cc24a']),
      ),
    ),
    at(
      -60,
      398,
      1.2,
      box(34, -112, 14, 40, tone('#a5584a')),
      faint(0.5, disc(44, -124, 7, '#fff'), disc(54, -142, 10, '#fff'), disc(70, -162, 13, '#fff8')),
      path('M-70 0v-56l40-38 40 38V0z', tone('#fff1d6')),
      box(10, -56, 66, 56, tone('#e0c49c')),
      edged('M-30-98h82l32 44H14z', tone('#d9483b'), 4),
      line('M-78-52-30-98', tone('#a8322f'), 7),
      path('M-42 0v-26a12 12 0 0 1 24 0V0z', tone('#7a4a30')),
      glow(42, -28, 44, LAMP),
      box(28, -40, 28, 22, LAMP, 2),
      disc(-30, -62, 8, LAMP),
      line('M42-40v22M28-29h28', tone('#7a4a30'), 2),
    ),
    box(-660, 418, 1320, 122, fade(tone('#a8703f'), tone('#6b4029', -0.2))),
    line(rows, tone('#57331f', -0.1), 16),
    dashed(rows, tone('#58bd4c'), 26, '0 32'),
    dashed(rows, tone('#ffa53c'), 10, '0 64'),
    line(`M-660 400H660M-660 411H660${times(34, (index) => `M${-650 + index * 40} 392v26`)}`, tone('#fff6e6'), 4),
    birds(stage, -220, 150),
  ];
}

/** Two friends on floating islands, joined by a rope bridge. */
export function skyIslands(stage: Stage): string[] {
  const { tone, roll } = stage;
  // The things on an island are painted between the rock and the grass, so the grass covers their
  // feet; that is why they are placed at y = -8. They share the island's position and size but not
  // its depth, so a caller must tone them alike, as the far tree does with 0.5.
  const island = (x: number, y: number, size: number, depth: number, ...on: string[]) =>
    at(
      x,
      y,
      size,
      path(
        'M-100 0l22 48 22 6 26 52 20-14L8 132l26-62 24-6L100 0z',
        fade(tone('#b57a5c', depth), tone('#5c4470', depth)),
      ),
      path('M20 0 8 132l26-62 24-6L100 0z', '#0002'),
      ...on,
      path(
        'M-106 2q6-16 106-16T106 2q-10 20-30 8q-20 18-44 4q-26 16-52 0q-26 14-46-2q-26 10-40-10',
        tone('#7fd66a', depth),
      ),
    );
  const balloon = (x: number, y: number, size: number, color: string) =>
    at(
      x,
      y,
      size,
      line('M-12 50l4 20M12 50l-4 20', tone('#6b4430'), 1.5),
      path('M-12 52C-84-10-40-56 0-56S84-10 12 52z', tone(color)),
      path('M-5 52C-36-10-18-56 0-56S36-10 5 52z', tone('#fff6e6')),
      box(-10, 68, 20, 14, tone('#a8703f'), 3),
    );
  // Clouds stand 180 apart but are at least 1.6 times 182 wide, about 291, so they overlap into a
  // closed bank. Their lower side fades almost completely into the haze.
  const bank = (y: number, depth: number) =>
    times(8, (index) =>
      cloud(-630 + index * 180, y + roll(0, 30), roll(16, 24) / 10, fade(tone('#ffffff', depth), tone('#ffffff', 0.9))),
    );
  // One bank lies between the far islands and the near ones, the other in front at the bottom,
  // which makes the islands float. The bridge sags to about y = 354 in the middle, so the friends
  // stand there at 350 and 352; a change to the curve moves the ground under them.
  return [
    sky(stage, roll(-60, 60), 230, 56),
    island(-430, 190, 0.55, 0.5, tree(stage, 0, -8, 1, '#4fae54', 0.5)),
    island(440, 250, 0.7, 0.45, pine(10, -8, 1, tone('#2c8a66', 0.45))),
    bank(470, 0.55),
    island(-220, 340, 1.3, 0, tree(stage, -20, -8, 1.5, '#ff9ec4')),
    island(
      220,
      330,
      1.2,
      0,
      box(-30, -62, 64, 56, tone('#fff1d6')),
      edged('M-42-60 2-104l44 44z', tone('#4f7fe0'), 5),
      box(-8, -42, 20, 32, LAMP, 9),
    ),
    line('M-90 338Q0 376 100 328', tone('#8a5a3a'), 7),
    line('M-90 340v-32Q0 346 100 298v32M-50 320v30M0 326v28M52 318v30', tone('#8a5a3a'), 2),
    wanderer(-20, 352, 1.05, tone('#3b3566', -0.2), '#ff5a6c'),
    wanderer(24, 350, 0.95, tone('#3b3566', -0.2), '#ffd23c'),
    balloon(90, 120, 0.85, '#ff6b5c'),
    balloon(-110, 170, 0.42, '#35c2c9'),
    bank(545, 0.15),
    birds(stage, 280, 110),
  ];
}

export function campfire(stage: Stage): string[] {
  const { tone, roll } = stage;
  // The colour is fixed and takes no tone, so the figure stays dark against the fire at any hour.
  // The knees point right, and the negative scale where it is placed turns them left, towards the
  // flames.
  const figure = disc(0, -52, 12, '#1c1220') + path('M-20 0q-4-40 20-42q16 2 18 18l20 6L44 0z', '#1c1220');
  // The light on the ground is painted before the tent, but the glow of the fire after it, so that
  // it falls on the canvas too. The pines start 130 from the middle and leave a clearing. Sparks
  // and stones are lines of no length, which show as round dots; the sparks are rolled between 90
  // and 190 above the fire.
  return [
    sky(stage, roll(-90, 90), 130, 54),
    peaks(stage, 330, 150, '#4a5f8a', 0.5),
    treeline(stage, 340, 60, tone('#1d5a4a', 0.32)),
    mist(stage, 350),
    times(14, (index) =>
      pine((index % 2 ? 1 : -1) * (130 + index * 36), 400, roll(14, 24) / 10, tone('#1d5a4a', 0.08)),
    ),
    hills(stage, 392, 6, '#3f6b45', -0.1),
    oval(0, 450, 380, 100, halo('#ff9a3c')),
    at(
      -140,
      432,
      1,
      path('M0-120-110-104-170 0H0z', tone('#c2562f')),
      path('M0-120 76 0H-76z', fade('#e8803a', '#ffb454')),
      path('M0-84Q6-30 30 0h-60Q-6-30 0-84', '#4a1f22'),
      line('M-8-134 4-114M8-134-4-114', '#4a2a22', 4),
    ),
    glow(30, 410, 170, '#ff9a3c'),
    at(
      30,
      456,
      1,
      line('M-34 4 30-10M34 4-30-10', '#4a2a22', 11),
      path('M0-6C-50-12-30-52-20-62q2 14 8 16C-18-74-2-88 6-104C8-76 40-62 32-30Q26-8 0-6', fade('#ff5a2c', '#ffa53c')),
      path('M0-8C-24-14-10-38 2-54C6-38 26-16 0-8', '#fff0a8'),
      line(
        times(12, () => `M${roll(-40, 44)} ${roll(-190, -90)}h0`),
        LAMP,
        3,
      ),
      line('M-46 10h0M-22 16h0M6 18h0M32 15h0M50 6h0', '#5c4a52', 15),
    ),
    `<g transform="translate(160 470)scale(-1.2 1.2)">${figure}</g>`,
    pineFrame(stage),
    specks(stage, 22, 300, 520, '#e6ff9acc', 3.5),
  ];
}

/** A sailing ship off an island with palms. */
export function lagoon(stage: Stage): string[] {
  const { tone } = stage;
  // The leaf starts at the origin, so turning it swings it around its base, and one drawing serves
  // a whole crown.
  const frond = path('M0 0Q40-36 92 8Q44-8 0 0', tone('#1f8a5c', -0.2));
  // The crown is set at (30, -150), where the leaning trunk ends. Three fronds and their mirror
  // images make six; a change to the trunk's tip needs the same change there.
  const palm = (x: number, y: number, size: number) =>
    at(
      x,
      y,
      size,
      path('M-8 0Q-6-90 26-150h7Q6-90 8 0z', tone('#7a5238', -0.2)),
      at(30, -150, 1, paired(turned(-44, frond), turned(-6, frond), turned(32, frond))),
    );
  // Hangs from its upper edge at y = 0 and is 58 high before scaling. Stacked sails depend on
  // that: the one at -168 with size 0.8 ends near -122, just above the next at -116.
  const sail = (x: number, y: number, size: number) =>
    at(x, y, size, path('M-34 0h68q16 30 2 58q-36-12-72 0q14-28 2-58', fade(tone('#fffaf0'), tone('#e0c9a6'))));
  // Sky and water both get x = 150, so the glitter lies under the sun, which ends at 292 and
  // clears the waterline at 330. The far island is painted before the water, which cuts its base
  // level. The beaches and palms come after the ship and frame it from the front.
  return [
    sky(stage, 150, 240, 52),
    path('M-620 332l130-70 60-70h40l70 80 140 60zM300 332l80-40 50 10 90 30z', tone('#3f8a7a', 0.5)),
    water(stage, 330, 150, '#12b5c9'),
    at(
      -10,
      392,
      1.15,
      oval(0, 16, 120, 10, '#0003'),
      line('M-40-20v-170M40-20v-140M90-34l50-22L40-156M-40-186-104-50', tone('#4a2f26'), 3),
      sail(-40, -168, 0.8),
      sail(-40, -116, 1.2),
      sail(40, -140, 0.65),
      sail(40, -98, 1),
      path('M-40-192l34 7-34 9z', '#ff5a4c'),
      path('M-112-52h44l6 22H60l44-10Q90 4 60 14H-84Q-104-10-112-52', fade(tone('#8a5236'), tone('#452620'))),
      dashed('M-70-12H70', LAMP, 7, '0 22'),
    ),
    path('M-660 540V430Q-380 420-120 540zM660 540V450Q420 450 280 540z', tone('#f7dca0', -0.1)),
    palm(-400, 490, 1.7),
    palm(-310, 510, 1.1),
    palm(420, 520, 1.3),
    birds(stage, 200, 130),
  ];
}
