// The pictures of the seeded community. Each function answers an object key; the SVG is drawn when it is requested.
import { createHash } from 'node:crypto';
import { cover, frames, tile } from './plain.ts';

type Gender = 'male' | 'female' | 'unknown';

const drawings = new Map<string, () => string>();

function keyed<Inputs extends unknown[]>(kind: string, draw: (...inputs: Inputs) => string) {
  return (...inputs: Inputs): string => {
    const key = `art/${kind}-${createHash('sha1').update(JSON.stringify(inputs)).digest('hex').slice(0, 12)}.svg`;
    drawings.set(key, () => draw(...inputs));
    return key;
  };
}

/** The same inputs always give the same picture, and any name or number gives one. */
export const picture = {
  /** 960 x 540: the world of a game. Each variant has another hour and layout. */
  scene: keyed('scene', (game: string, variant: number = 0) => cover(game.length + variant, variant)),
  /** 600 x 800: the same world as a box cover. */
  upright: keyed('upright', (game: string, variant: number = 0) => cover(game.length, variant, 600, 800)),
  /** Square: the icon of a game. */
  emblem: keyed('emblem', (game: string) => tile(game, game.length)),
  /** Square: the icon of a guild. */
  guildIcon: keyed('guild', (name: string) => tile(name, name.length)),
  /** Square: a face or an animal. Consecutive seeds differ clearly. */
  avatar: keyed('avatar', (seed: number, gender: Gender = 'unknown') => tile(gender, seed)),
  /** 600 x 800: one person for each seed, in another place and outfit for each shot. */
  portrait: keyed('portrait', (seed: number, gender: Gender, shot: number = 0) =>
    cover(seed + gender.length, shot, 600, 800),
  ),
  /** Square, on a clear ground: the object that the name of a shop item speaks of. */
  goods: keyed(
    'goods',
    (name: string) => frames[['霓虹', '灯塔', '汽水'].findIndex((word) => name.includes(word))] ?? tile(name, 1),
  ),
  /** Square: the crest of a university. */
  crest: keyed('crest', (name: string) => tile(name, name.length)),
  /** 960 x 540: the campus of a university. */
  campus: keyed('campus', (name: string) => cover(name.length, 1)),
  /** 960 x 540: what the title of a post speaks of, in the world of its game. */
  post: keyed('post', (title: string, game: string = '') => cover(title.length, game.length)),
  /** A banner or advertisement of any size: the world of a game, with a slogan if there is one. */
  banner: keyed('banner', (game: string, width: number, height: number, slogan: string = '') =>
    cover(game.length, 5, width, height, slogan),
  ),
};

/** The SVG under a key that `picture` has answered. */
export const drawPicture = (key: string): string | undefined => drawings.get(key)?.();
