// A campus from parts: a main building in one of four styles, its surroundings, a season and an hour.
import { hash, nth } from '../dice.ts';
import { across, at, box, disc, edged, fade, faint, line, oval, paired, path, ring, svg, times } from '../svg.ts';
import { birds, hills, LAMP, peaks, type Stage, sky, stageOf, tree, wanderer, water } from './stage.ts';
import { eaves, skyline } from './towns.ts';

/**
 * Stands on y = 0, centred on x = 0. A floor takes 32 and the base 10, so three floors make a wall
 * 106 high. The wall colour must come in untoned, because it is toned here for the depth.
 */
function block({ tone, gloom }: Stage, half: number, floors: number, wall: string, depth = 0): string {
  // One line per floor. The dash of 12 on and 12 off cuts it into windows 12 wide, and the stroke
  // width of 17 is their height.
  const rows = times(floors, (floor) => `M${-half + 12} ${-24 - floor * 32}H${half - 8}`);
  // Above a gloom of 0.3 the windows take the lamp colour without tone, so they stay bright; of
  // the hours used by campus these are dusk and night.
  return (
    box(-half, -floors * 32 - 10, half * 2, floors * 32 + 10, fade(tone(wall, depth), tone(wall, depth - 0.15))) +
    `<path d="${rows}" stroke="${gloom > 0.3 ? LAMP : tone('#3f6494', depth)}" stroke-width="17" stroke-linecap="butt" stroke-dasharray="12 12"/>` +
    box(-half - 4, -floors * 32 - 14, half * 2 + 8, 6, tone('#fff6e6', depth))
  );
}

const door = path('M-16 0v-30a16 16 0 0 1 32 0V0z', LAMP);

/** Stands on y = 0. */
type Building = (stage: Stage, wall: string, roof: string) => string[];

/**
 * Pieces are painted from back to front. The wide roof comes before the block, whose cornice
 * reaches y = -110 and covers the roof's lower edge at -108.
 */
export const clockTower: Building = (stage, wall, roof) => [
  path('M-236-108l26-30h420l26 30z', roof),
  block(stage, 234, 3, wall, 0.08),
  box(-34, -220, 68, 220, across(stage.tone(wall), stage.tone(wall, -0.25))),
  edged('M-40-220 0-280l40 60z', roof, 4),
  disc(0, -184, 21, '#fff6e6'),
  line('M0-198v14l10 6', '#33384f', 3),
  line('M-12-140v22m24-22v22M-12-96v22m24-22v22', LAMP, 9),
  door,
];

/**
 * The position in this list counts: campus takes an entry by seed, so a moved or added one can
 * change the building of an existing seed.
 */
const BUILDINGS: Building[] = [
  clockTower,
  (stage, wall, roof) => [
    block(stage, 258, 2, wall, 0.08),
    path('M-66-160a66 70 0 0 1 132 0zM-6-226v-22l6-12 6 12v22z', roof),
    box(-72, -162, 144, 50, stage.tone('#e8dcc9')),
    box(-104, -104, 208, 104, stage.tone(wall, -0.45)),
    door,
    line(
      times(6, (index) => `M${-95 + index * 38}-100V-4`),
      stage.tone('#fff6e6'),
      13,
    ),
    edged('M-116-104 0-150l116 46z', stage.tone('#fff6e6'), 5),
    ring(0, -120, 9, roof, 3),
  ],
  (stage, wall, roof) => [
    paired(at(190, 0, 1, block(stage, 78, 2, wall, 0.1), at(0, -78, 0.95, eaves(roof)))),
    at(0, -110, 1, block(stage, 66, 2, wall), at(0, -76, 1.1, eaves(roof))),
    block(stage, 114, 3, wall),
    at(0, -108, 1.5, eaves(roof)),
    paired(line('M30-98V-4M102-98V-4', stage.tone('#c9382f'), 9)),
    door,
  ],
  (stage, wall, roof) => [
    at(130, 0, 1, block(stage, 66, 7, '#e8eaf0', 0.12)),
    at(-170, 0, 1, block(stage, 90, 4, wall, 0.08)),
    path(
      'M-130 0v-110Q0-190 110-120V0z',
      fade(stage.tone('#9fe3f5', 0.1), stage.gloom > 0.3 ? LAMP : stage.tone('#2f78b5')),
    ),
    line('M-90-126V0M-50-140V0M-10-148V0M30-146V0M70-136V0M-130-44h240M-130-88h240', '#fff7', 2),
    line('M-146-102Q0-196 126-114', roof, 11),
    door,
  ],
];

/** The seed selects the time of day and the building: consecutive seeds differ in both. */
export function campus(name: string, seed = hash(name)): string {
  const stage = stageOf(nth(['noon', 'gold', 'dawn', 'dusk', 'noon', 'night', 'gold'] as const, seed), name);
  const { tone, pick, roll } = stage;
  const leaves = pick(['#4fae54', '#ffa8c7', '#ffc53c', '#f0743c', '#2f9a6b']);
  const wall = pick(['#c9624a', '#f0dcb8', '#b8bcc9', '#e0a070', '#f5f0e6']);
  // The roof is toned here because the buildings paint it as it is. Wall and leaves stay raw,
  // since block and tree tone them; toning them here would darken them twice.
  const roof = tone(pick(['#2f7a73', '#3b4670', '#a8402f', '#3f6bc4']));
  const building = at(0, 390, roll(100, 115) / 100, ...nth(BUILDINGS, seed)(stage, wall, roof));
  // The mirror maps y to 607 - y / 2, so the building's foot at 390 lands on the waterline at 412
  // and its image is half as high. Moving either the foot or the shore means changing 607.
  const lake = () => water(stage, 412, 0) + faint(0.2, `<g transform="matrix(1 0 0 -.5 0 607)">${building}</g>`);
  // The three foregrounds are functions, so only the picked one is built and only its rolls are
  // drawn.
  const avenue = () =>
    path('M-26 390h52l150 150h-352z', tone('#f0e0c2')) +
    times(4, (index) =>
      wanderer(
        roll(-50, 50),
        424 + index * 28,
        0.5 + index * 0.13,
        tone('#33385c'),
        pick(['#ff5a5c', '#ffd23c', '#4fd0ff']),
      ),
    );
  const track = () =>
    oval(0, 500, 470, 84, tone('#d9604a')) +
    line('M-440 500a440 72 0 0 1 880 0M-400 504a400 62 0 0 1 800 0', '#fff9', 2) +
    oval(0, 512, 350, 56, tone('#58b556')) +
    line('M0 458v82M-70 505a70 16 0 1 0 0-1', '#fff9', 2);
  // Painted from back to front: the lawn starts at y = 388 and hides the feet of the distant trees
  // at 394, and the building then stands on it.
  const content = [
    sky(stage, pick([-320, -220, 240, 330])),
    pick([
      () => peaks(stage, 370, 240, '#5f86a8', 0.5, seed % 2 === 0),
      () => skyline(stage, 390, 230, 0.66),
      () => hills(stage, 290, 34, '#4f9a6b', 0.5),
    ])(),
    times(10, (index) => tree(stage, -470 + index * 104, 394, roll(9, 13) / 10, '#3f9460', 0.25)),
    box(-660, 388, 1320, 152, fade(tone('#86cc5f', 0.1), tone('#3f9450', -0.2))),
    building,
    pick([lake, avenue, track, avenue])(),
    paired(
      tree(stage, roll(290, 320), 406, 1, leaves),
      tree(stage, roll(365, 390), 410, 1.4, leaves),
      oval(450, 540, 130, 44, tone('#3f9450', -0.3)),
      tree(stage, 450, 516, 2.1, leaves, -0.08),
    ),
    birds(stage, roll(-300, 300), 100),
  ];
  // The view starts at x = -480, which puts x = 0 in the middle; whatever is drawn further out is
  // cut off.
  return svg(960, 540, content, [-480, 0, 960, 540]);
}
