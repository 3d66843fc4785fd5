// The three first steps that an empty channel offers its owner. They are shown at 38 px: few, large shapes.
import { likeness } from '../../standins/service/art/people/likeness.ts';
import {
  at,
  box,
  clipped,
  disc,
  edged,
  fade,
  line,
  path,
  slant,
  sparkle,
  turned,
} from '../../standins/service/art/svg.ts';
import { coin, ink, type Picture, picture } from './drawing.ts';

/** The parts lie within -57 to 57. */
const object = (...parts: string[]): Picture => picture(114, 114, at(57, 57, 1, ...parts));

/**
 * The outer disc has the background tone and is 4 units larger than the coloured one, which
 * separates the badge from the shapes beneath it.
 */
const plus = (x: number, y: number, light: string, dark: string) =>
  at(x, y, 1, disc(0, 0, 21, ink.raised), disc(0, 0, 17, fade(light, dark)), line('M-8 0H8M0-8V8', '#fff', 5.5));

/**
 * Spans -52 to 36 across and -36 to 51 down, with the tail's tip at the lower left. newChannel
 * paints it twice, first dark and shifted by 3, which gives the bubble an edge.
 */
const BUBBLE =
  'M-30-36h44a22 22 0 0 1 22 22v26a22 22 0 0 1-22 22h-30l-22 17V32a22 22 0 0 1-14-20v-26a22 22 0 0 1 22-22z';

export const newChannel = (): Picture =>
  object(
    box(-14, -53, 68, 56, fade('#4fe3ff', '#0fa3ad'), 20),
    at(3, 3, 1, path(BUBBLE, '#35239c')),
    path(BUBBLE, slant('#93a4ff', '#6a35f0')),
    line('M-44-12a16 16 0 0 1 14-16', '#ffffff80', 4),
    line('M-13-19l-6 36M4-19l-6 36M-25-8h38M-28 6h38', '#fff', 6.5),
    plus(35, 33, '#4fe3ff', '#0a9aa6'),
  );

/**
 * Everything is drawn for a portrait of radius 78 and then scaled, so `radius` leaves out both
 * rims: at 35 the light one ends at about 38. The clip path stops .1 short of a full circle
 * because an arc that ends where it starts is not drawn.
 */
const face = (x: number, y: number, radius: number, seed: number) =>
  at(
    x,
    y,
    radius / 78,
    disc(0, 0, 94, ink.raised),
    disc(0, 0, 85, '#e9f8f8'),
    clipped('M0-78a78 78 0 1 0 .1 0z', likeness(seed, 'unknown')),
  );

export const twoFriends = (): Picture =>
  object(face(23, -23, 29, 1005), face(-17, 13, 35, 1004), plus(35, 33, '#6ce691', '#11998e'));

export const fullBattery = (): Picture =>
  object(
    at(
      -9,
      1,
      1,
      turned(
        -12,
        box(-12, -53, 24, 14, '#aab3cf', 5),
        box(-31, -44, 62, 92, slant('#ffffff', '#8f9abb'), 14),
        box(-25, -33, 50, 70, fade('#ffd45e', '#f76b1c'), 8),
        line('M-18-24v26', '#ffffff80', 4),
        edged('M5-22-13 6H-1L-5 26 14-3H2z', '#fff', 3),
      ),
    ),
    disc(34, 33, 22, ink.raised),
    coin(34, 33, 40, 10),
    sparkle(39, -30, 14, '#ffe9a3'),
  );
