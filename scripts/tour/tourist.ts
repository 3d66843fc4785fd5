// The account that takes the tour, and what it is given so that every screen opens for it.
import type { Coach, Order } from '../../standins/service/rules/marketplace.ts';
import { named } from '../../standins/service/rules/people.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import type { Guild, World } from '../../standins/service/world.ts';

export const tourist = accounts[0];

const me = (world: World) => named(world, tourist.nickname);
const firstOrder = (world: World) => world.orders.find(({ customer }) => customer === me(world)) as Order;
const guildNamed = (world: World, name: string) => [...world.guilds.values()].find((one) => one.name === name) as Guild;

/** To be called before the sign-in. */
export function equipTourist(world: World): void {
  const guild = guildNamed(world, '峡谷夜猫子');
  guild.owner_id = me(world).id;
  // Only an empty blacklist offers to add a user.
  guild.bans.clear();
  Object.assign(firstOrder(world), { status: 3, start_time: Date.now(), end_time: null, review: null });
  // A second order, for the cashier.
  world.orders.push({ ...firstOrder(world), id: world.nextId(), start_time: null, settled_at: null });
}

/** Lends the tourist the second account's companion profile in this status, or with none gives it back. */
export const asCompanion = (status?: Coach['status']) => (world: World) => {
  const owner = status === undefined ? named(world, '橘子汽水') : me(world);
  Object.assign(world.coaches[0] as Coach, { user: owner, status: status ?? 1 });
  return undefined;
};

export const realNameChecked = (checked: boolean) => (world: World) => {
  me(world).real_name_verified = checked;
  return undefined;
};

/** A room passes to another member whenever its owner leaves. */
export const ownRoom = (name: string) => (world: World) => {
  for (const room of world.rooms.values()) if (room.room_name === name) room.owner_id = me(world).id;
  return undefined;
};

export const orderPage = (world: World) => `/service-order?id=${firstOrder(world).id}`;
export function unpaidOrderPage(world: World): string {
  const order = world.orders.findLast(({ customer }) => customer === me(world)) as Order;
  Object.assign(order, { status: 0, created_at: Date.now(), payment_started_at: null, paid_at: null, review: null });
  return `/service-order?id=${order.id}`;
}
export const orderVoiceRoom = (world: World) => `/order-voice?order_id=${firstOrder(world).id}`;
export const guildPage =
  (name: string, channel = '') =>
  (world: World) =>
    `/channels/${guildNamed(world, name).id}${channel && `/${channel}`}`;
