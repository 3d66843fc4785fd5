// Covers, game icons and fallbacks, drawn by the same functions as the seeded community's pictures.
import { avatar } from '../../standins/service/art/people/likeness.ts';
import { campus, clockTower } from '../../standins/service/art/scenes/campus.ts';
import { stageOf, tree } from '../../standins/service/art/scenes/stage.ts';
import { scene, scenery } from '../../standins/service/art/scenes/world.ts';
import { at, blurred, box, disc, glow, halo, line, oval, ring, slant, words } from '../../standins/service/art/svg.ts';
import { emblem, plainCrest } from '../../standins/service/art/things/badges.ts';
import { controller, gift } from '../../standins/service/art/things/goods.ts';
import { ink, type Picture, picture } from './drawing.ts';

/**
 * Rewrites the first adjacent width and height pair it finds, which has to be the one on the outer
 * tag. The drawing then scales through its own viewBox, and `slice` fills the new shape by
 * cropping what overhangs. Without a match the text stays as it was, though the result still
 * reports the new size.
 */
const resized = (svg: string, width: number, height = width): Picture => ({
  width,
  height,
  svg: svg.replace(
    /width="\d+" height="\d+"/,
    `width="${width}" height="${height}" preserveAspectRatio="xMidYMid slice"`,
  ),
});

/**
 * The scene is composed for the target size, so here `resized` mostly wraps the text as a picture
 * with known dimensions.
 */
const cover = (game: string, variant: number, width = 640, height = 360) =>
  resized(scene(game, variant, width, height), width, height);

/**
 * Nests the emblem's whole SVG in a group clipped to a square with corners of 28. The fixed id is
 * enough because each icon becomes its own document.
 */
const gameIcon = (game: string) =>
  picture(
    128,
    128,
    `<clipPath id="corners">${box(0, 0, 128, 128, '#000', 28)}</clipPath><g clip-path="url(#corners)">${resized(emblem(game), 128).svg}</g>`,
  );

/**
 * The tile comes first because later parts paint over earlier ones.
 */
const anyGameIcon = () =>
  picture(128, 128, box(0, 0, 128, 128, slant('#5566a8', '#232848'), 28), at(64, 62, 0.31, ...controller(ink.accent)));

/**
 * Layers run from back to front: blurred scenery, a violet-black veil at 40% (alpha 66 of ff), a
 * glow, then the controller.
 */
const anyGameCover = () =>
  picture(
    320,
    426,
    blurred(2, at(160, 40, 0.74, scenery('海岛', 4))),
    box(0, 0, 320, 426, '#0e082966'),
    glow(160, 200, 190, '#8f73f5'),
    at(160, 200, 0.68, ...controller(ink.accent)),
  );

/** A school that is not built yet, under a magnifier. */
function emptySchool(): Picture {
  // The tree uses this dusk stage as it is; the tower gets a copy whose tone comes from dawn, so
  // `tone` must follow the spread.
  const stage = stageOf('dusk', 'school');
  // The magnifier is painted last, over tower and tree. Its handle starts 16 right and 16 down
  // from the lens centre, about 22.6 away and so just outside the radius of 21.
  return picture(
    200,
    140,
    glow(100, 74, 66, ink.accent),
    oval(100, 122, 98, 12, halo('#000000')),
    at(96, 120, 0.33, ...clockTower({ ...stage, tone: stageOf('dawn', 'school').tone }, '#8fa3b8', '#1a8a94')),
    tree(stage, 16, 122, 0.36, '#4fd6b4'),
    disc(154, 84, 21, '#10343aee'),
    line('M170 100l15 15', ink.accent, 7),
    ring(154, 84, 21, '#e9f8f8', 4),
    words('?', 154, 83, 26, ink.accent),
  );
}

/**
 * The key is the file's path and the value is SVG text, even where the key ends in webp or png.
 * Everything is drawn once, when the module loads.
 */
export const illustrations: Record<string, Picture> = {
  'channel/default-guild-cover.webp': cover('饥荒联机版', 2, 960, 420),
  'channel/icon-game-delta.svg': gameIcon('三角洲行动'),
  'accelerator/default-game-cover.webp': anyGameCover(),
  'discover/mock/bg-card.webp': cover('Apex英雄', 1, 960, 320),
  'discover/mock/game-icon.png': anyGameIcon(),
  'home/imgImage8.png': gameIcon('三角洲行动'),
  'home/imgImage16.png': gameIcon('无畏契约'),
  'home/imgImage13.webp': gameIcon('英雄联盟'),
  'home/imgImage17.webp': gameIcon('绝地求生'),
  'home/imgImage14.png': gameIcon('Apex英雄'),
  'home/imgImage11.webp': gameIcon('永劫无间'),
  'home/imgEllipse111342.png': resized(avatar(1007, 'female'), 256),
  'home/imgEllipse111344.png': resized(avatar(1008, 'unknown'), 256),
  'home/imgEllipse111347.png': resized(avatar(1004, 'male'), 256),
  'home/imgRectangle240648003.webp': cover('Apex英雄', 0),
  'home/imgRectangle240648004.webp': cover('三角洲行动', 0),
  'home/imgRectangle240648005.webp': cover('反恐精英2', 1),
  'home/imgRectangle240648006.webp': cover('绝地求生', 0),
  'home/imgRectangle240648007.webp': cover('英雄联盟', 0),
  'energy-supply/item-placeholder.webp': picture(256, 256, at(128, 120, 0.76, ...gift('#f0562f'))),
  'store/default-item.png': picture(
    256,
    256,
    box(0, 0, 256, 256, slant('#3a3570', '#1c1a38')),
    at(128, 120, 0.66, ...gift('#8a45e8')),
  ),
  'university/default-campus.webp': resized(campus('大学'), 720, 400),
  'university/default-logo.webp': resized(plainCrest(), 128),
  'university/empty-school.svg': emptySchool(),
};
