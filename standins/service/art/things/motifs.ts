// Signs for emblems, guild icons and crests. Each fills -50 to 50 in a main colour, with details in a second.
import { around, box, disc, edged, flipped, line, oval, paired, path, ring, turned } from '../svg.ts';

/**
 * Turns a pair of colours into the markup of a small sign. MOTIFS maps a name to a function that
 * joins shape strings with +, and as SVG paints in document order, a later shape covers an earlier
 * one, so the order of the terms matters. No state is kept between calls. The signs are drawn
 * around the origin, which lets a caller scale, turn and place them as one piece. The sword stands
 * apart because the crossed pair needs it twice, once as it is and once flipped.
 */
const sword = (main: string, second: string) =>
  turned(42, path('M0-62 8-48V22H-8v-70z', main), line('M-17 24h34M0 26v22', second, 8));

export const MOTIFS = {
  crystal: (main, second) =>
    path('M0-52 26-8 0 44-26-8z', main) +
    path('M0-52 26-8 0 44 6-6z', second) +
    paired(path('M46-8 42 26 12 48z', main)),
  // The two chevrons are one path shifted by y: for 0 the upper edge runs from -6 down to 10 at
  // the middle, for 26 from 20 to 36. The minus in front of 36 also separates it from the number
  // before.
  stripes: (main, second) =>
    edged('M0-54 7-38 24-36 11-25 15-8 0-17-15-8-11-25-24-36-7-38z', second, 2) +
    [0, 26].map((y) => edged(`M-36 ${y - 6} 0 ${y + 10} 36 ${y - 6}v14L0 ${y + 24}-36 ${y + 8}z`, main, 3)).join(''),
  sight: (main, second) => ring(0, 0, 34, main, 9) + around(4, line('M0-48v26', main, 8)) + disc(0, 0, 9, second),
  swords: (main, second) => sword(main, second) + flipped(sword(main, second)),
  // The strings go first, so the canopy covers their upper ends and the box, which starts at y 31,
  // hides the point at y 36 where they meet.
  parachute: (main, second) =>
    line('M-42-4 0 36 42-4M-14-4 0 36 14-4', main, 3.5) +
    path('M-48 0C-46-62 46-62 48 0Q32-12 16-2Q0-14-16-2Q-32-12-48 0', main) +
    path('M0-46Q16-34 16-2Q0-14-16-2Q-16-34 0-46', second) +
    box(-10, 31, 20, 19, main, 4),
  anchor: (main, second) =>
    ring(0, -37, 10, second, 7) +
    line('M0-25v68M-20-12h40M-37 16Q-30 42 0 44Q30 42 37 16', main, 9) +
    paired(edged('M27 20 42 4l5 22z', main, 3)),
  // The band is an open curve whose ends lie about 34 from the centre, just outside the disc of
  // radius 33. The gap between them makes it seem to pass behind the planet.
  planet: (main, second) =>
    disc(0, 0, 33, main) + turned(-24, line('M-33-10C-76 6-36 18 0 15S76 0 33-11', second, 7)) + disc(36, -40, 5, main),
  sprout: (main, second) =>
    path('M0 6C-4-34 20-46 48-44C50-12 30 6 0 6', main) +
    path('M-2 16C-30 18-48 4-48-22C-20-24-2-12-2 16', second) +
    line('M0 44V14Q2-4 16-16M-24 46h48', main, 7),
  balloon: (main, second) =>
    path('M-11 28C-72-20-32-50 0-50S72-20 11 28z', main) +
    path('M-4 28C-28-20-14-50 0-50S28-20 4 28z', second) +
    box(-11, 35, 22, 16, main, 4),
  flame: (main, second) =>
    path('M0 32C-48 26-34-12-22-24q2 12 9 14C-16-30-4-42 6-54C8-30 40-18 33 10Q26 32 0 32', second) +
    path('M0 30C-22 24-10 4 2-8C6 6 24 24 0 30', main) +
    line('M-34 50 34 38M34 50-34 38', main, 7),
  tower: (main, second) =>
    path('M-34-46h15v13h11v-13H8v13h11v-13h15v28l-9 9 5 43h8v13h-76V34h8l5-43-9-9z', main) +
    path('M-10 47V22a10 10 0 0 1 20 0v25z', second),
  // Two upright stripes and one crossing band, each 19 wide, become a chequered cloth of four by
  // three squares: evenodd leaves the crossings unpainted, so the main colour shows there. The
  // replace needs path to return a tag that ends in "/>"; otherwise the crossings would be filled.
  flag: (main, second) =>
    line('M-38-44v92', second, 7) +
    path('M-30-42h76v57h-76z', main) +
    path('M-30-42h19v57h-19zM8-42h19v57H8zM46-23v19h-76v-19z', '#1c2340').replace('/>', ' fill-rule="evenodd"/>'),
  wave: (main, second) =>
    path('M-48 24C-34 16-36-38 10-40Q36-40 42-16C20-30 4-6 18 10Q30 22 48 16v12h-96z', main) +
    line('M-44 43q11-9 22 0t22 0 22 0 22 0', second, 7),
  owl: (main, second) =>
    path('M-42-46-18-32Q0-38 18-32L42-46Q38-30 42-10C48 60-48 60-42-10Q-38-30-42-46', main) +
    paired(disc(19, -6, 16, second), disc(18, -6, 8, '#1c2340')) +
    path('M-7 12H7L0 26z', '#1c2340'),
  cup: (main, second) =>
    path('M-40-6h66v16Q26 38-7 38T-40 10z', main) +
    line('M26 2c26-4 24 26-4 24M-42 47h72', main, 7) +
    line('M-20-18q-8-8 0-14t0-14M4-18q-8-8 0-14t0-14', second, 6),
  // The buttons are strokes of zero length, which SVG paints only with round or square line caps,
  // so they depend on the cap that line sets.
  gamepad: (main, second) =>
    path('M-26-28h52C48-28 62 34 38 34Q28 34 18 16h-36Q-28 34-38 34C-62 34-48-28-26-28', main) +
    line('M-34-6h20M-24-16V4', '#1c2340', 6) +
    line('M19-2h0M31-12h0', second, 11),
  bolt: (main, second) =>
    edged('M12-48-32 8H-4L-12 48 32-10H4z', main, 5) + line('M-40-22l8-10M40 20l-8 10', second, 6),
  moon: (main, second) =>
    path('M44 16A45 45 0 1 1-12-45A37 37 0 0 0 44 16', main) +
    path('M24-40l5 13 13 5-13 5-5 13-5-13-13-5 13-5z', second),
  crown: (main, second) =>
    edged('M-36 24-44-22-20-2 0-36 20-2 44-22 36 24z', main, 6) + line('M-36 40h72', second, 8) + disc(0, 8, 7, second),
  radar: (main, second) =>
    ring(0, 0, 43, main, 7) +
    ring(0, 0, 22, main, 4) +
    path('M0 0V-40A40 40 0 0 1 36-18z', second) +
    line('M0 0h0M-22 22h0', main, 13),
  book: (main, second) =>
    paired(path('M3-24Q20-38 42-32v56Q20 18 3 32z', main), line('M49-22v55Q22 28 0 41', second, 5)),
  gear: (main, second) => around(8, box(-9, -48, 18, 20, main, 3)) + ring(0, 0, 27, main, 17) + disc(0, 0, 10, second),
  wheat: (main, second) =>
    line('M0 50V-20', second, 5) +
    oval(0, -36, 8, 15, main) +
    paired(...[-10, 12, 34].map((y) => path(`M3 ${y}q0-24 27-24q0 24-27 24`, main))),
  mountain: (main, second) => disc(28, -28, 13, second) + edged('M-48 36-12-34 12 8 24-6 48 36z', main, 4),
  // The glass has no fill, so whatever lies behind the sign shows through above the liquid; main
  // is passed as the extra fourth argument instead.
  flask: (main, second) =>
    edged('M-10-42v30L-38 42h76L10-12v-30z', 'none', 7, main) +
    path('M-16 12h32l12 24h-56z', second) +
    line('M-18-44h36', main, 7),
  cross: (main, second) =>
    edged('M-14-42h28v28h28v28H14v28h-28V14h-28v-28h28z', main, 6) + line('M-34 0h20l7-14L4 14l7-14h23', second, 5),
  globe: (main, second) =>
    line('M0-42C-28-22-28 22 0 42C28 22 28-22 0-42M-38-15h76M-38 15h76', second, 5) + ring(0, 0, 43, main, 7),
  // The arc stops 0.1 short of its start, because SVG drops an arc whose two ends coincide.
  atom: (main, second) => around(3, line('M-47 0a47 17 0 1 0 0-.1', main, 5)) + disc(0, 0, 9, second),
  quill: (main, second) =>
    path('M44-48C-10-44-32-10-28 24C8 26 16 6 12 2q24-6 32-50', main) + line('M-40 46Q-20 0 14-22', second, 6),
  scales: (main, second) =>
    line('M0-44v86M-20 44h40M-34-28h68', main, 7) +
    paired(line('M20 10 34-26 48 10', main, 3), path('M17 10h34a17 15 0 0 1-34 0', second)),
} satisfies Record<string, (main: string, second: string) => string>;

/**
 * Follows the keys of MOTIFS by itself, since satisfies checks the signatures without widening the
 * keys to string.
 */
export type Motif = keyof typeof MOTIFS;
