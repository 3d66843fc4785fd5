// Every group of operations of the service; each module adds its own paths.
import chat from '../chat/service.ts';
import voiceCloud from '../voice/service.ts';
import type { Group } from './api.ts';
import accelerator from './groups/accelerator.ts';
import account from './groups/account.ts';
import catalogue from './groups/catalogue.ts';
import energy from './groups/energy.ts';
import friends from './groups/friends.ts';
import channels from './groups/guild/channels.ts';
import guilds from './groups/guild/guilds.ts';
import members from './groups/guild/members.ts';
import posts from './groups/guild/posts.ts';
import teams from './groups/guild/teams.ts';
import universities from './groups/guild/universities.ts';
import keepsakes from './groups/keepsakes.ts';
import bounties from './groups/marketplace/bounties.ts';
import bountyPlayers from './groups/marketplace/bounty-players.ts';
import companions from './groups/marketplace/companions.ts';
import credit from './groups/marketplace/credit.ts';
import customers from './groups/marketplace/customers.ts';
import orders from './groups/marketplace/orders.ts';
import pages from './groups/pages.ts';
import rooms from './groups/rooms.ts';
import scenario from './groups/scenario.ts';
import signIn from './groups/sign-in.ts';
import storage from './groups/storage.ts';
import voice from './groups/voice.ts';
import wechatPages from './groups/wechat-pages.ts';

/**
 * Gathers the default exports of the imported modules into one array, the single value that other
 * code needs to reach them all. A new module takes two steps here, an import and an entry, because
 * an import alone runs the module but leaves its operations out of the array. The Group type makes
 * the compiler reject a module that exports something else. Chat and voiceCloud come from folders
 * beside the service, and voiceCloud is a separate entry from voice, so neither replaces the
 * other.
 */
export const groups: Group[] = [
  accelerator,
  account,
  bounties,
  bountyPlayers,
  catalogue,
  channels,
  companions,
  chat,
  credit,
  customers,
  energy,
  friends,
  guilds,
  keepsakes,
  members,
  orders,
  pages,
  posts,
  rooms,
  scenario,
  signIn,
  storage,
  teams,
  universities,
  voice,
  voiceCloud,
  wechatPages,
];
