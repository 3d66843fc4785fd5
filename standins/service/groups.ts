// Every group of operations of the service; each module adds its own paths.
import type { Group } from './api.ts';
import account from './groups/account.ts';
import catalogue from './groups/catalogue.ts';
import channels from './groups/channels.ts';
import energy from './groups/energy.ts';
import friends from './groups/friends.ts';
import guilds from './groups/guilds.ts';
import members from './groups/members.ts';
import rooms from './groups/rooms.ts';
import scenario from './groups/scenario.ts';
import signIn from './groups/sign-in.ts';
import storage from './groups/storage.ts';
import voice from './groups/voice.ts';
import wechatPages from './groups/wechat-pages.ts';

export const groups: Group[] = [
  account,
  catalogue,
  channels,
  energy,
  friends,
  guilds,
  members,
  rooms,
  scenario,
  signIn,
  storage,
  voice,
  wechatPages,
];
