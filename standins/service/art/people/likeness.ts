// People as avatars and as portraits.
import { dice, nth } from '../dice.ts';
import { scenery } from '../scenes/world.ts';
import {
  at,
  blurred,
  box,
  darker,
  disc,
  fade,
  glow,
  lighter,
  line,
  path,
  ring,
  slant,
  sparkle,
  svg,
  times,
  turned,
} from '../svg.ts';
import { ANIMALS } from './animals.ts';
import { type Gender, person } from './person.ts';

/**
 * 13 colours share no factor with the 3 that decides between animal and person, so both kinds run
 * through all the grounds.
 */
const GROUNDS = [
  '#4f9cff',
  '#ffb43c',
  '#2fc49a',
  '#ff7a94',
  '#8f73f5',
  '#a5d64f',
  '#ff8a54',
  '#35c4e0',
  '#d96be0',
  '#5566d9',
  '#f0d070',
  '#e85454',
  '#7fa3b8',
];

/** Fills -80 to 80. */
export function likeness(seed: number, gender: Gender): string {
  // Every third seed gives an animal. 1002 takes ground 1002 % 13 = 1 and third = 334, hence
  // animal 334 % 11 = 4, a rabbit in its even coat, turned by 7; 1001 leaves remainder 2 and gives
  // a person.
  const color = nth(GROUNDS, seed);
  const third = Math.floor(seed / 3);
  return (
    box(-80, -80, 160, 160, slant(lighter(color, 0.25), darker(color, 0.12))) +
    (seed % 3 === 0
      ? at(0, 8, 0.92, turned(nth([-7, 0, 7, 4], third), nth(ANIMALS, third)(third)))
      : at(0, 0, 0.92, person(seed, gender)))
  );
}

export const avatar = (seed: number, gender: Gender) => svg(256, 256, [likeness(seed, gender)], [-80, -80, 160, 160]);

/** A room at night with a screen, a shelf and a string of lights. */
function gamingRoom(seed: number): string {
  // The second colour differs from the first, since 4 is no multiple of the 13 grounds.
  const [main, second] = [nth(GROUNDS, seed), nth(GROUNDS, seed + 4)];
  const { roll, pick } = dice(seed);
  return (
    box(-160, -180, 320, 420, fade(darker(main, 0.75), darker(main, 0.45))) +
    glow(-110, -40, 190, main) +
    glow(130, 80, 170, second) +
    blurred(
      1.6,
      box(-175, 10, 105, 78, '#14142b', 6),
      box(-170, 15, 95, 66, slant(lighter(second), main), 3),
      line('M70-50h90M70 20h90', lighter(main), 4),
      times(12, (index) => {
        // Height and colour come from one running dice, so another draw in here would change the
        // later books. Subtracting the height lets books of any size stand on their shelf: index 7
        // with height 30 starts at y -12 and ends at 18.
        const tall = roll(22, 38);
        return box(82 + (index % 6) * 12, (index < 6 ? -52 : 18) - tall, 10, tall, darker(pick(GROUNDS), 0.3));
      }),
      ring(-104, -62, 20, lighter(second, 0.5), 4),
      line('M-160-150Q0-90 160-150', '#fff4', 1),
      times(7, (index) =>
        at(-132 + index * 44, -116 - (index - 3) ** 2 * 2.3, 1, glow(0, 0, 20, '#ffd98a'), disc(0, 0, 4, '#fff0c9')),
      ),
    ) +
    path('M-84 240V40Q-84-10-50-20H50Q84-10 84 40V240z', '#1c1c33') +
    line('M-76 100V40Q-76 0-50-10M76 100V40Q76 0 50-10', second, 4)
  );
}

function studio(seed: number): string {
  const color = nth(GROUNDS, seed + 2);
  const { roll } = dice(seed);
  return (
    box(-160, -180, 320, 420, slant(lighter(color, 0.35), color, darker(nth(GROUNDS, seed + 6), 0.1))) +
    disc(0, 0, 118, '#fff4') +
    ring(0, 0, 132, '#fff6', 1.5) +
    times(12, (index) => sparkle((index % 2 ? 1 : -1) * roll(84, 136), -140 + index * 22, roll(4, 11)))
  );
}

const OUTINGS = ['无畏契约', '星露谷物语', '海岛', '永劫无间', '双人成行', '反恐精英2', '城堡'];
const outdoors = (seed: number) =>
  blurred(1.4, at(seed % 2 ? 100 : -100, -170, 0.76, scenery(nth(OUTINGS, seed), seed % 8)));

export function portrait(seed: number, gender: Gender, shot: number): string {
  const place = nth([gamingRoom, outdoors, studio], seed + shot);
  // The gamepad goes with the gaming room only. For shots 0 to 2, seed 1001 gives the studio with
  // a drink, the gaming room with a gamepad and outdoors with rest.
  const pose = nth(
    place === gamingRoom ? (['gamepad', 'rest'] as const) : (['drink', 'victory', 'rest'] as const),
    Math.floor(seed / 3) + shot,
  );
  // The frame has the 3:4 shape of the picture and ends at y 215, so the body's cut edge at 260
  // stays out of sight.
  return svg(600, 800, [place(seed), person(seed, gender, shot, pose)], [-135, -145, 270, 360]);
}
