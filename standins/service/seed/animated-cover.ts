import { drawPicture } from '../art/picture.ts';
import type { World } from '../world.ts';

const sparks = Array.from({ length: 14 }, (_, index) => {
  const rise = `<animate attributeName="cy" from="105%" to="-5%" dur="${3 + (index % 4)}s" begin="-${index * 0.7}s" repeatCount="indefinite"/>`;
  return `<circle cx="${4 + index * 7}%" r="${3 + (index % 3) * 2}" fill="#ffe9b0" opacity=".8">${rise}</circle>`;
});

/** High levels allow a cover that moves: sparks rise over that of the guild with the most boost points. */
export function addAnimatedCover(world: World): void {
  const [guild] = [...world.guilds.values()].sort((a, b) => b.guild_boost_points - a.guild_boost_points);
  const still = guild && drawPicture(guild.cover_image);
  if (!still) return;
  guild.cover_image = 'banner/animated-cover.svg';
  const bytes = new TextEncoder().encode(still.replace(/<\/svg>\s*$/, `${sparks.join('')}</svg>`));
  world.files.set(guild.cover_image, { type: 'image/svg+xml', bytes });
}
