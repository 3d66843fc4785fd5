import { picture } from '../art/picture.ts';
import type { World } from '../world.ts';

/** High levels allow an animated cover: the guild with the most boost points gets one. */
export function addAnimatedCover(world: World): void {
  const [guild] = [...world.guilds.values()].sort((a, b) => b.guild_boost_points - a.guild_boost_points);
  if (guild?.cover_image) guild.cover_image = picture.animated(guild.cover_image);
}
