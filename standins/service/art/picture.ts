// The pictures of the seeded community. Each function returns an object key; the picture is drawn on request.
import { createHash } from 'node:crypto';
import { avatar, portrait } from './people/likeness.ts';
import type { Gender } from './people/person.ts';
import { campus } from './scenes/campus.ts';
import { risingSparks } from './scenes/sparks.ts';
import { banner, scene } from './scenes/world.ts';
import { crest, emblem, guildIcon } from './things/badges.ts';
import { goods } from './things/goods.ts';
import { post } from './things/post.ts';

const drawings = new Map<string, () => string | string[]>();

function keyed<Inputs extends unknown[]>(kind: string, draw: (...inputs: Inputs) => string | string[]) {
  return (...inputs: Inputs): string => {
    const key = `art/${kind}-${createHash('sha1').update(JSON.stringify(inputs)).digest('hex').slice(0, 12)}.webp`;
    drawings.set(key, () => draw(...inputs));
    return key;
  };
}

/** The same inputs always give the same picture, and any name or number gives one. */
export const picture = {
  /** 960 x 540: the world of a game. Each variant has another time of day and layout. */
  scene: keyed('scene', (game: string, variant: number = 0) => scene(game, variant, 960, 540)),
  /** 600 x 800: the same world as a box cover. */
  upright: keyed('upright', (game: string, variant: number = 0) => scene(game, variant, 600, 800)),
  /** Square: the icon of a game. */
  emblem: keyed('emblem', emblem),
  /** Square: the icon of a guild. */
  guildIcon: keyed('guild', guildIcon),
  /** Square: a face or an animal. Consecutive seeds differ clearly. */
  avatar: keyed('avatar', (seed: number, gender: Gender = 'unknown') => avatar(seed, gender)),
  /** 600 x 800: one person for each seed, in another place and outfit for each shot. */
  portrait: keyed('portrait', (seed: number, gender: Gender, shot: number = 0) => portrait(seed, gender, shot)),
  /** Square, on a transparent background: the object that a shop item's name describes. */
  goods: keyed('goods', goods),
  /** Square: the crest of a university. */
  crest: keyed('crest', crest),
  /** 960 x 540: the campus of a university. */
  campus: keyed('campus', campus),
  /** 960 x 540: the subject of a post's title, in the world of its game. */
  post: keyed('post', (title: string, game: string = '') => post(title, game)),
  /** A banner or advertisement of any size: the world of a game, with a slogan if there is one. */
  banner: keyed('banner', (game: string, width: number, height: number, slogan: string = '') =>
    banner(game, width, height, slogan),
  ),
  /** Another of these pictures, by its key, with sparks rising over it. */
  animated: keyed('animated', (still: string) => risingSparks(drawPicture(still) ?? '')),
};

/** The SVG frames under a key from `picture`: one unless it is animated, none for any other key. */
export function drawFrames(key: string): string[] {
  return [drawings.get(key)?.() ?? []].flat();
}

export const drawPicture = (key: string): string | undefined => drawFrames(key)[0];
