// Every group of operations of the service; each module adds its own paths.
import chat from '../chat/service.ts';
import voiceCloud from '../voice/service.ts';
import type { Group } from './api.ts';
import accelerator from './groups/accelerator.ts';
import account from './groups/account.ts';
import bounties from './groups/bounties.ts';
import bountyPlayers from './groups/bounty-players.ts';
import catalogue from './groups/catalogue.ts';
import channels from './groups/channels.ts';
import companions from './groups/companions.ts';
import credit from './groups/credit.ts';
import customers from './groups/customers.ts';
import energy from './groups/energy.ts';
import friends from './groups/friends.ts';
import guilds from './groups/guilds.ts';
import keepsakes from './groups/keepsakes.ts';
import members from './groups/members.ts';
import orders from './groups/orders.ts';
import pages from './groups/pages.ts';
import posts from './groups/posts.ts';
import rooms from './groups/rooms.ts';
import scenario from './groups/scenario.ts';
import signIn from './groups/sign-in.ts';
import storage from './groups/storage.ts';
import teams from './groups/teams.ts';
import universities from './groups/universities.ts';
import voice from './groups/voice.ts';
import wechatPages from './groups/wechat-pages.ts';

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
