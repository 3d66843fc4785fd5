/*
 * Fills a world by running the seeders one after another on the same object. Later ones look up by
 * name or id what earlier ones added, so the order matters.
 */
import type { World } from '../world.ts';
import { addAnimatedCover } from './animated-cover.ts';
import { addBounties } from './bounties.ts';
import { addCatalogue } from './catalogue.ts';
import { addCompanions } from './companions.ts';
import { addCredit } from './credit.ts';
import { addGames } from './games.ts';
import { addGuilds, addVastGuilds } from './guilds.ts';
import { addCustomerService, addPeople } from './people.ts';
import { addRooms } from './rooms.ts';
import { addUniversities } from './universities.ts';

/** A small community on a weekday evening. */
export function community(world: World): void {
  addCatalogue(world);
  // Games precede people and guilds, which look up icons and game ids by name.
  addGames(world);
  addPeople(world);
  addGuilds(world);
  addVastGuilds(world);
  addRooms(world);
  addCompanions(world);
  addCredit(world);
  addBounties(world);
  addUniversities(world);
  addAnimatedCover(world);
  // Added last, so that the account joins no guild.
  addCustomerService(world);
}
