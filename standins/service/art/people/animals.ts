// Animal heads around the origin, about 130 wide, with shoulders below.
import { darker, disc, edged, fade, line, oval, paired, path } from '../svg.ts';

const INK = '#2a1c33';
const PINK = '#ffa8b8';
const CREAM = '#fff6e8';

/**
 * Painted from back to front: the shoulders span y 42 to 154, and the head, which ends at y 60,
 * covers their top. Ears go before this and features after it, since later SVG covers earlier.
 */
const head = (fur: string) =>
  oval(0, 98, 58, 56, darker(fur, 0.16)) +
  path('M0-50C44-50 66-18 66 14S36 60 0 60-66 46-66 14-44-50 0-50', fade(fur, fur, darker(fur, 0.08)));
/**
 * The highlights stay outside the mirrored pair so that both sit 2 to the left of their eye's
 * centre, as if lit from one side: with x = 25 they land at 23 and -27, where a mirror would give
 * -23.
 */
const eyes = (x = 25, y = 6) =>
  paired(oval(x, y, 6.5, 8, INK)) + disc(x - 2, y - 3, 2.4, '#fff') + disc(-x - 2, y - 3, 2.4, '#fff');
const cheeks = paired(oval(43, 25, 9, 6, '#ff7a8a66'));
const snout = (color = INK) => edged('M-5 20H5L0 25z', color, 4) + paired(line('M0 26q3 11 12 5', INK, 2.6));
const pointedEars = (fur: string, inside: string) =>
  paired(edged('M20-42 54-70 58-16z', fur, 10), path('M32-42 51-58 53-28z', inside));
const beak = edged('M-11 20Q0 12 11 20L0 32z', '#ff9a2f', 4);
const whiskers = paired(line('M50 18l22-4M50 27l21 4', INK, 2));

const cat = (fur: string) =>
  pointedEars(fur, PINK) +
  head(fur) +
  line('M0-46v18M-15-44l2 13M15-44l-2 13', darker(fur, 0.3), 6) +
  oval(0, 32, 24, 17, CREAM) +
  eyes() +
  snout('#f0708a') +
  whiskers;
const dog = (fur: string) =>
  pointedEars(fur, CREAM) +
  head(fur) +
  path('M0 4C14 4 16 22 62 22Q52 60 0 60T-62 22C-16 22-14 4 0 4', CREAM) +
  paired(oval(22, -13, 7, 4.5, CREAM)) +
  eyes() +
  oval(0, 39, 6, 8, '#ff7a8a') +
  snout();
export const bear = (fur: string) =>
  paired(disc(46, -40, 21, fur), disc(46, -40, 11, darker(fur))) +
  head(fur) +
  oval(0, 28, 23, 19, CREAM) +
  eyes(28, 2) +
  snout() +
  cheeks;
const rabbit = (fur: string) =>
  paired(path('M10-40C-2-110 56-116 42-36z', fur), path('M20-46C14-92 42-96 34-46z', PINK)) +
  head(fur) +
  eyes() +
  snout('#f0708a') +
  cheeks;
/**
 * Does without eyes(), whose dark ovals would vanish in the dark patches; a white disc separates
 * the pupil from the patch.
 */
const panda = () =>
  paired(disc(47, -40, 21, INK)) +
  head('#ffffff') +
  paired(path('M12 0C18-22 50-8 46 16S6 24 12 0', INK), disc(27, 4, 6, '#fff'), disc(26, 4, 3.4, INK)) +
  snout();
const fox = () =>
  paired(edged('M16-42 56-80 60-14z', '#f0662f', 8), path('M32-44 52-64 54-28z', INK)) +
  head('#ff7a38') +
  paired(path('M0 34Q20 2 76 12Q54 60 0 60z', CREAM), line('M16 4q10-10 20-2', INK, 4)) +
  oval(0, 33, 8, 6, INK);
const frog = () =>
  paired(disc(34, -40, 24, '#6fd05c')) +
  head('#6fd05c') +
  paired(disc(34, -40, 16, '#fff')) +
  eyes(33, -39) +
  path('M-34 12Q0 22 34 12Q26 44 0 44T-34 12', '#8a2f45') +
  oval(0, 37, 14, 7, '#ff8f9a') +
  cheeks;
const penguin = () =>
  head('#35406b') + path('M0-6C14-44 56-24 54 18Q48 58 0 58T-54 18C-56-24-14-44 0-6', '#fff') + eyes() + beak + cheeks;
/**
 * The eye discs shrink from radius 27 to 3 and must keep this order, or the larger ones would hide
 * the smaller.
 */
const owl = (fur: string) =>
  paired(edged('M20-44 60-60 58-14z', darker(fur), 6)) +
  head(fur) +
  paired(disc(27, 4, 27, CREAM), disc(26, 4, 16, '#ffc53c'), disc(26, 4, 10, INK), disc(22, 0, 3, '#fff')) +
  beak;
const pig = () =>
  paired(edged('M26-44 62-54 60-16z', '#f78fa5', 10)) +
  head('#ffbcc7') +
  eyes(29, 0) +
  oval(0, 25, 21, 15, '#f7859e') +
  paired(oval(7, 25, 3.4, 5.5, '#a8405c'));
const chick = () => line('M0-48q-2-16-14-20M2-48q4-18 14-20', '#ffc52f', 8) + head('#ffdc4a') + eyes() + beak + cheeks;

/**
 * likeness() passes one number as both index and variant. The list has 11 entries, an odd number,
 * so a second pass reaches the same animal with the other parity: 0 gives the grey cat, 11 the
 * orange one. With an even number of entries, an animal would keep a single coat.
 */
export const ANIMALS: ((variant: number) => string)[] = [
  (variant) => cat(variant % 2 ? '#ffb054' : '#a5adc4'),
  panda,
  frog,
  (variant) => dog(variant % 2 ? '#eda04f' : '#5f6785'),
  (variant) => rabbit(variant % 2 ? '#ffffff' : '#e8cfb8'),
  penguin,
  fox,
  (variant) => bear(variant % 2 ? '#b87a4f' : '#e0e6f5'),
  chick,
  (variant) => owl(variant % 2 ? '#9a6b54' : '#7a73c4'),
  pig,
];
