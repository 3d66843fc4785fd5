// Scenes with buildings.
import {
  across,
  at,
  box,
  dashed,
  edged,
  fade,
  faint,
  glow,
  line,
  mix,
  oval,
  paired,
  path,
  ring,
  times,
  words,
} from '../svg.ts';
import {
  birds,
  hills,
  LAMP,
  mist,
  peaks,
  pine,
  pineFrame,
  type Stage,
  sky,
  specks,
  treeline,
  wanderer,
  water,
} from './stage.ts';

/** A row of towers with lit windows. */
export function skyline(stage: Stage, foot: number, height: number, depth: number, light = LAMP): string {
  const { roll, tone } = stage;
  // All towers are gathered into three path strings, so the row needs just three elements and the
  // walls share one gradient.
  let [walls, sides, windows] = ['', '', ''];
  // The step is at the end of the body, since it depends on the rolled width. The last tower may
  // run past 660.
  for (let x = -660; x < 660; ) {
    // Widths are multiples of 12 and at least 48, which leaves room for two shoulders of 12 and a
    // raised middle.
    const [width, tall] = [roll(4, 7) * 12, roll(Math.round(height * 0.4), height)];
    walls += `M${x} ${foot}v-${tall}h12v-${roll(0, 14)}h${width - 24}V${foot - tall}h12V${foot}z`;
    sides += `M${x + width - 12} ${foot}v-${tall}h12V${foot}z`;
    // Window lines start on the grid of 12, from the first column after the left shoulder to the
    // one before the right, and at a multiple of 11 below the shoulder.
    windows += times(3, () => `M${x + roll(1, width / 12 - 2) * 12} ${foot - tall + roll(1, 3) * 11}v${tall >> 1}`);
    x += width + roll(0, 10);
  }
  // The dashes of 5, 6, 5 and 17 repeat every 33, three times the 11 used for the starts, so
  // windows of different columns stay on common rows. The opacity of 0.9 - depth needs a depth
  // below 0.9.
  return (
    path(walls, fade(tone('#4a568f', depth - 0.1), tone('#4a568f', depth + 0.15))) +
    path(sides, `${stage.shade}30`) +
    `<path d="${windows}" stroke="${light}" opacity="${0.9 - depth}" stroke-width="5" stroke-linecap="butt" stroke-dasharray="5 6 5 17"/>`
  );
}

/**
 * As in the other scenes, the returned pieces are painted in order, the farthest first; moving one
 * changes what covers it.
 */
export function desertCity(stage: Stage): string[] {
  const { tone, roll } = stage;
  // The left edge and the ground are given, and the size is rolled. The window is lit only when
  // the roll from 0 to 2 gives 0.
  const house = (x: number, y: number, depth: number) => {
    const [width, tall] = [roll(46, 76), roll(40, 84)];
    return (
      box(x, y - tall, width, tall, tone('#f0bd82', depth)) +
      box(x + width - 14, y - tall, 14, tall, tone('#b5704f', depth)) +
      line(`M${x + 12} ${y - tall + 16}v7m16-7v7`, roll(0, 2) ? tone('#5c3030', depth) : LAMP, 6)
    );
  };
  // The side is 400 - top long, so the foot stays at y = 400 for any top: a top of 180 makes it
  // 220 high. The battlement repeats 20 three times and adds 12, which gives the 72 from -36 to
  // 36.
  const bastion = (x: number, top: number, width: number) =>
    at(
      x,
      top,
      1,
      path(`M${-width} 0h${width * 2}l8 ${400 - top}H${-width - 8}z`, across(tone('#ffd9a0'), tone('#c27f52'))),
      path(`M-36 12v-26${'h12v9h8v-9'.repeat(3)}h12v26z`, across(tone('#ffe3b3'), tone('#cf8f5e'))),
      line('M-12 40v14m24-14v14', tone('#5c3030'), 6),
      path('M-12 76h24v50l-12-10-12 10z', tone('#1fa5a0')),
    );
  // Eleven steps of 20 span the wall from -110 to 110, where the outer bastions cover its ends.
  // The near houses alternate sides, from -150 leftwards and from 82 rightwards, which leaves the
  // gate free, and the low dune after them hides their feet.
  return [
    sky(stage, stage.pick([-240, 250]), 200, 58),
    hills(stage, 320, 26, '#e0a060', 0.55),
    times(16, (index) => house(-520 + index * 64, 366, 0.42)),
    line('M0 170v-64M-10 130h20', tone('#5c3030'), 3),
    path('M0 106l40 10-40 12z', tone('#1fa5a0')),
    bastion(0, 180, 32),
    path(`M-110 400V286${'h10v8h10v-8'.repeat(11)}V400z`, fade(tone('#f7c48a'), tone('#d18f5e'))),
    paired(bastion(112, 246, 28)),
    path('M-30 398v-66q0-26 30-42q30 16 30 42v66z', fade(tone('#4a2430'), LAMP)),
    times(10, (index) => house(index % 2 ? 50 + index * 32 : -150 - index * 32, 412, 0.08)),
    hills(stage, 420, 12, '#f0ad5c', 0.05),
    path(
      'M-660 540V450C-400 400-220 470-60 490S380 440 660 470V540z',
      fade(tone('#c9773f', -0.15), tone('#8a4530', -0.5)),
    ),
    at(
      -250,
      130,
      0.9,
      oval(0, -26, 78, 3, `${stage.shade}70`),
      path('M-22-12-92-8l-8-16h-7l5 26 72 8q10 12 40 10q30-2 26-14Q28-16 4-16v-10h-6v10z', tone('#33384f', -0.2)),
      path('M12-11q14 2 18 12H12z', stage.sky[2]),
      line('M-18 25h46M-6 16v9M16 16v9', tone('#33384f', -0.2), 2.5),
    ),
    times(3, (index) => wanderer(-110 + index * 42, 488 + index * 7, 0.9, tone('#30203a', -0.6), '#6fb56a')),
  ];
}

export function neonCity(stage: Stage): string[] {
  const { tone } = stage;
  // The plate is 88 high and the characters sit at 17, 44 and 71, so three fit; a fourth at 98
  // would fall below it.
  const sign = (x: number, y: number, color: string, text: string) =>
    at(
      x,
      y,
      1,
      glow(0, 40, 90, color),
      edged('M-15 0h30v88h-30z', tone('#20203a', -0.5), 3, color),
      // Symmetrical characters, since the scene may be mirrored.
      ...[...text].map((sign, index) => words(sign, 0, 17 + index * 27, 21, '#fff')),
    );
  // Close to pure shade, and shared by the rooftop, the cables and the figure, so that they read
  // as one silhouette.
  const roof = tone('#20203a', -0.7);
  // The pale skyline lies behind the tower, and mist and a plain box hide the feet of both. The
  // near skyline stands at 545, below the picture's edge, so its base is never seen. The signs
  // follow it, and the dark roof goes over their lower surroundings.
  return [
    sky(stage, stage.pick([-150, 160]), 190, 84),
    skyline(stage, 420, 220, 0.55, '#ffffff'),
    path('M-6 110-200-120h90zM6 110 260-120h-90z', fade('#7ff0ff00', '#7ff0ff48')),
    path('M-50 460l22-270L0 110l28 80 22 270z', across(tone('#6672c4', 0.15), tone('#252a5c'))),
    line('M0 60v390M-26 200h52M-30 250h60M-34 300h68', '#5ff0ff', 2.5),
    glow(0, 168, 90, '#5ff0ff'),
    oval(0, 172, 52, 11, tone('#252a5c')),
    dashed('M-42 172h88', '#bffaff', 5, '4 8'),
    mist(stage, 410),
    box(-660, 415, 1320, 125, fade(tone('#4a568f', 0.6), stage.shade)),
    skyline(stage, 545, 220, 0.05),
    sign(-190, 310, '#ff5fa8', '中古品'),
    sign(170, 340, '#4fe3ff', '天一茶'),
    sign(370, 300, '#ffc93c', '百草堂'),
    path('M-660 540V440h250v-50h70v50h50v46H60v54zM260 540v-50h120v-40h280v90z', roof),
    line('M-375 390v-70m-16 20h32M-340 400Q-100 470 400 452', roof, 3),
    line('M-290 486H60', '#ff5fa8', 2),
    wanderer(-60, 485, 1.5, roof, '#ff4d6a'),
  ];
}

/** A tiled roof with raised eaves, 200 wide, whose eaves lie at y = 0. */
export const eaves = (fill: string) => path('M-104-14Q-66-8-44-40h88Q66-8 104-14Q92 4 70 4H-70Q-92 4-104-14', fill);

export function snowTemple(stage: Stage): string[] {
  const { tone, roll } = stage;
  // The eaves lie at y and the walls hang 44 times the size below. Storeys must be drawn from the
  // bottom up: the one at 272 reaches down to 317 and covers the ridge of the one below at 290, so
  // it seems to stand on that roof.
  const storey = (y: number, size: number) =>
    at(
      0,
      y,
      size,
      box(-56, 0, 112, 44, across(tone('#d9483b'), tone('#8f2630'))),
      line('M-34 18v14M0 18v14M34 18v14', LAMP, 12),
      eaves(tone('#2b3350')),
      path(
        'M-104-14Q-66-10-44-43h88Q66-10 104-14Q70 0 46-20Q20-10 0-20Q-24-10-46-20Q-70 0-104-14',
        mix('#ffffff', stage.sky[1], 0.2),
      ),
      paired(glow(84, 14, 22, '#ff8a4c'), oval(84, 14, 5, 7, '#ff7a45')),
    );
  // The mean height follows the branch drawn later, from y = 74 at x = -480 to 130 at x = -200.
  // The dots are kept in a string because they are drawn twice, wide in pink and narrow in white;
  // new rolls would part the centres from their petals.
  const blossoms = times(34, () => {
    const x = roll(-480, -200);
    return `M${x} ${Math.round(170 + x * 0.2) + roll(-40, 34)}h0`;
  });
  // The stairs widen with the path under them: the first step is 66 wide at y = 404, the ninth 170
  // wide at 532. Snow is painted last and so falls in front of everything, even the pines of the
  // frame.
  return [
    sky(stage, stage.pick([-110, 120]), 160, 70),
    peaks(stage, 380, 270, '#6a7fb5', 0.42, true),
    mist(stage, 370),
    treeline(stage, 410, 40, tone('#35597a', 0.35)),
    path(
      'M-660 540V440Q-300 450-150 386H150Q300 450 660 430V540z',
      fade(mix('#ffffff', stage.sky[1], 0.25), mix('#c9d9ff', stage.sky[0], 0.45)),
    ),
    glow(0, 310, 200, '#ff9a5c'),
    line('M0 150v-50m-7 18h14m-17 12h20', tone('#ffd45e'), 4),
    storey(340, 1.25),
    storey(272, 1.02),
    storey(216, 0.82),
    storey(170, 0.62),
    path('M-30 394h60l60 146H-90z', tone('#8a94b8')),
    line(
      times(9, (index) => `M${-33 - index * 6.5} ${404 + index * 16}h${66 + index * 13}`),
      tone('#ffffff', 0.2),
      4,
    ),
    paired(pine(190, 440, 1, tone('#24506b')), pine(250, 460, 1.3, tone('#24506b', -0.2))),
    wanderer(14, 490, 1.2, tone('#20203a', -0.5), '#ff4d4d'),
    line('M-660 20Q-480 90-380 84T-210 130M-420 84l50 50M-330 92l50-26', tone('#35222e', -0.4), 7),
    line(blossoms, '#ff6b86', 10),
    line(blossoms, '#ffe3e8', 3),
    pineFrame(stage, '#24506b'),
    specks(stage, 70, -100, 540, '#fffc', 3.5),
  ];
}

export function harbour(stage: Stage): string[] {
  const { tone, roll, pick } = stage;
  // The colour is picked inside, so each container draws its own. It stands just above the given
  // y, which lets stacks be built from steps of 24 times the size.
  const container = (x: number, y: number, size: number) =>
    at(
      x,
      y,
      size,
      box(0, -24, 58, 23, tone(pick(['#ff6a45', '#2fb5d9', '#ffc13c', '#4fc98a', '#e8eaf0']), 0.05)),
      line('M9-20v15m10-15v15m10-15v15m10-15v15m10-15v15', '#0003', 2),
    );
  // The feet are fixed at y = 372 for any size. The hook line at x = 110 ends at -120, which is
  // the top of the hanging container and the middle of its 58 width; move them together.
  const crane = (x: number, size: number, depth: number) =>
    at(
      x,
      372,
      size,
      line(
        'M-30 0v-170M30 0v-170M-30-50l60-60h-60l60-56M-30-50h60M-80-170h250M0-170v-56L150-170M0-226-70-170',
        tone('#ff9a3c', depth),
        6,
      ),
      line('M110-170v50', tone('#e8eaf0', depth), 1.5),
      container(81, -96, 1),
      glow(0, -228, 20, '#ff4d4d'),
      glow(60, -164, 50, LAMP),
    );
  // Sky and water both get 170, which keeps the glitter under the sun. The hull comes after the
  // cargo, and its deck at 386 hides the bottoms of containers standing at 390. In the foreground
  // the scale of 1.8 makes a container 104 wide and 43 high, hence the steps of 108 and 43.
  return [
    sky(stage, 170, 130, 46),
    skyline(stage, 352, 110, 0.5),
    water(stage, 350, 170),
    crane(-400, 0.75, 0.3),
    crane(-130, 1.1, 0),
    box(-660, 366, 600, 18, tone('#33384f')),
    times(12, (index) => container(-100 + (index % 4) * 60, 390 - Math.floor(index / 4) * 24 * roll(0, 1), 1)),
    path('M-176 390v-76h14v-22h30v22h20v76z', tone('#f0f3fa', 0.1)),
    dashed('M-168 328h52M-168 348h52', LAMP, 6, '2 11'),
    path('M-196 386H150l20-14h50l-40 64H-180z', tone('#2b3557', -0.2)),
    path('M-184 424H187l-7 12H-180z', tone('#e0453c')),
    faint(0.3, path('M-180 438H180l-30 40H-160z', fade(stage.shade, `${stage.shade}00`))),
    path('M400 262 60 200v90z', across(`${LAMP}00`, `${LAMP}88`)),
    path('M320 420l30-30h100l50 30z', tone('#33384f')),
    path('M380 392l9-118h22l9 118z', tone('#ffffff', 0.1)),
    path('M384 344l2-26h28l2 26zM384 254l16-18 16 18z', tone('#ff4d45')),
    glow(400, 264, 60, LAMP),
    box(390, 254, 20, 20, LAMP),
    path('M-660 540v-44h520v44z', tone('#20203a', -0.6)),
    times(5, (index) => container(-560 + (index % 3) * 108, 498 - Math.floor(index / 3) * 43, 1.8)),
  ];
}

export function castle(stage: Stage): string[] {
  const { tone } = stage;
  // Dividing by the size undoes the scaling, so the wall ends at y = 370 for any turret: from 216
  // at size 0.95 it is 162 long and shrinks back to 154.
  const turret = (x: number, y: number, size: number) =>
    at(
      x,
      y,
      size,
      box(-18, 0, 36, (370 - y) / size, across(tone('#e0dcea', 0.1), tone('#77739c', 0.1))),
      path('M-25 2Q-8-24 0-62Q8-24 25 2z', across(tone('#5f7fe8'), tone('#2f3585'))),
      path('M0-60v-18l22 6-20 6z', '#ff5a5c'),
      line('M0 20v9M0 56v9', LAMP, 7),
    );
  // The wall of 220 comes before the turrets at -112 and 112, which cover its ends, and the rock
  // from y = 366 hides the foot of them all. One row of trees lies behind the castle and one in
  // front, which sets it into the wood.
  return [
    sky(stage, stage.pick([-70, 80]), 170, 88),
    peaks(stage, 400, 230, '#5d6fa8', 0.5),
    hills(stage, 410, 12, '#3f7a6b', 0.35),
    mist(stage, 410),
    treeline(stage, 470, 44, tone('#1d5a4a', 0.12)),
    turret(0, 160, 1.2),
    turret(-52, 216, 0.95),
    turret(56, 200, 0.9),
    path(`M-110 370v-70${'h10v8h10v-8'.repeat(11)}v70z`, tone('#b8b3d1', 0.1)),
    turret(-112, 272, 0.9),
    turret(112, 266, 0.9),
    path('M-17 370v-30a17 17 0 0 1 34 0v30z', LAMP),
    path('M-150 366H150l30 60-14 30 60 84H-240l50-90-4-40z', fade(tone('#5f668f'), tone('#33385c', -0.3))),
    path('M-14 366C-60 410 90 430-30 540H60C150 430-20 410 14 366z', tone('#d9c9a6', 0.05)),
    treeline(stage, 540, 70, tone('#1d5a4a', -0.4)),
    at(
      -240,
      150,
      1,
      path(
        'M-80 30Q-40 30-16 10L-60-44Q-36-34-24-46Q-10-34 4-52L14 2Q30 0 36-14l-2-10 10 6 18 8-16 4Q40 22 8 24Q-40 42-80 30',
        tone('#5c2440', -0.2),
      ),
    ),
    birds(stage, 250, 190),
    pineFrame(stage),
  ];
}

/** A car on a straight road towards the sun. */
export function highway(stage: Stage): string[] {
  const { tone } = stage;
  const paint = stage.pick(['#ff4d45', '#ffc13c', '#2fc4e8']);
  // The origin is the vanishing point of the road, so the size alone sets the distance: at 0.2 the
  // post stands at x = 76 and y = 350, at 0.95 at x = 361 and y = 463.
  const lamp = (size: number) =>
    at(
      0,
      320,
      size,
      line('M380 150V-130q0-20-60-20', tone('#20203a', -0.3), 7),
      glow(320, -142, 60, LAMP),
      oval(320, -144, 20, 6, LAMP),
    );
  // The sun stands on x = 0, above the point where the road begins. The road widens from 28 to
  // 1040, and the car comes last, with its shadow and wheels under the body.
  return [
    sky(stage, 0, 250, 100),
    peaks(stage, 310, 110, '#6a5fa8', 0.35),
    box(-660, 320, 1320, 220, fade(tone('#c98a5c', 0.4), tone('#6b4460', -0.3))),
    path('M-14 320h28L520 540H-520z', fade(tone('#55597a', 0.45), tone('#2b2d45', -0.2))),
    paired(
      line('M14 320 500 540', tone('#ffffff', 0.2), 4),
      dashed('M5 322 190 540', LAMP, 4, '22 26'),
      lamp(0.2),
      lamp(0.45),
      lamp(0.95),
    ),
    at(
      0,
      470,
      1.15,
      oval(0, 6, 120, 14, '#0007'),
      paired(box(58, -24, 32, 32, '#14141f', 6)),
      path('M-94-12v-36q6-14 28-18l18-32h96l18 32q22 4 28 18v36z', fade(paint, tone(paint, -0.4))),
      path('M-42-92h84l14 26H-56z', fade(stage.sky[2], '#20203a')),
      line('M-88-66H88M-60-14H60', '#14141f', 7),
      paired(glow(62, -42, 46, '#ff3c4d'), line('M40-42h42', '#ffd0c9', 6), ring(44, -12, 4, '#c9cede', 2)),
      box(-18, -36, 36, 13, '#e8eaf0', 2),
    ),
  ];
}
