// The energy supply station: balance and ledger, daily tasks, the exchange shop and what was bought there.
import { group, Refusal } from '../api.ts';
import { picture } from '../art/picture.ts';
import { paged, whole } from '../fields.ts';
import { BATTLE_LEVELS, balanceOf, earnedBy, giveEnergy, spendEnergy } from '../rules/energy.ts';
import { named } from '../rules/people.ts';
import { accounts } from '../seed/people.ts';
import type { User } from '../world.ts';

/**
 * 24 × 60 × 60 × 1000 milliseconds.
 */
const DAY = 86_400_000;

/**
 * An id here also names the icon file, forms part of the claim key and is looked up in
 * user.tasks_done, so renaming one affects all three. The line breaks in the names are for display
 * and are taken out before a name reaches the ledger.
 */
const TASKS = [
  { id: 'login', name: '每日登录', reward: 100, path: '' },
  { id: 'first-game', name: '完成首局开黑\n（30分钟）', reward: 150, path: '/discover' },
  { id: 'join-room', name: '加入他人房间并\n开黑20分钟', reward: 100, path: '/discover' },
  { id: 'three-games', name: '当日完成3场不同的\n有效开黑', reward: 200, path: '/discover' },
  { id: 'create-room', name: '创建房间并带队\n开黑30分钟', reward: 150, path: '/discover' },
  { id: 'weekend', name: '周末首局额外奖励\n(周六、周日)', reward: 300, path: '/discover' },
];

/**
 * Every kind used in SHOP needs an entry here, or its item_type_name comes out undefined in the
 * shop and the backpack.
 */
const KINDS: Record<string, string> = {
  avatar_frame: '头像框',
  screen_share_time: '屏幕分享',
  accelerator_time: '加速时长',
  gift_card: '礼品卡',
};

/**
 * One shop row. The cost is what an item without specs is charged; with specs, the chosen spec's
 * own cost applies. Zero days means the spec has no duration and never expires.
 */
type Plan = [
  name: string,
  kind: string,
  cost: number,
  tag: string,
  specs: [label: string, cost: number, days: number][],
];

/**
 * Positions matter: a row's index gives the item id (index + 1) and its spec ids, and the sample
 * purchases below refer to rows by index. Add new rows at the end, or those indexes will point at
 * other goods.
 */
const SHOP: Plan[] = [
  [
    '霓虹声波头像框',
    'avatar_frame',
    300,
    'new',
    [
      ['7 天', 300, 7],
      ['30 天', 1000, 30],
      ['永久', 6000, 0],
    ],
  ],
  [
    '夜航灯塔头像框',
    'avatar_frame',
    500,
    'featured',
    [
      ['30 天', 500, 30],
      ['永久', 4000, 0],
    ],
  ],
  ['橘子汽水头像框', 'avatar_frame', 200, '', [['7 天', 200, 7]]],
  [
    '高清屏幕分享卡',
    'screen_share_time',
    400,
    'hot',
    [
      ['1 天', 400, 1],
      ['7 天', 2000, 7],
      ['30 天', 6800, 30],
    ],
  ],
  ['加速时长 10 小时', 'accelerator_time', 600, 'hot', [['10 小时', 600, 0]]],
  ['加速时长 50 小时', 'accelerator_time', 2600, '', [['50 小时', 2600, 0]]],
  ['10 元游戏礼品卡', 'gift_card', 12_000, 'featured', [['一张', 12_000, 0]]],
  ['50 元游戏礼品卡', 'gift_card', 56_000, '', [['一张', 56_000, 0]]],
  ['机械键盘键帽', 'gift_card', 30_000, 'new', [['一套', 30_000, 0]]],
  ['定制鼠标垫', 'gift_card', 18_000, '', [['一张', 18_000, 0]]],
  ['夜猫子马克杯', 'gift_card', 9_000, '', []],
  ['满级小熊玩偶', 'gift_card', 24_000, 'hot', [['一只', 24_000, 0]]],
];

/**
 * Must equal a name in SHOP. That item starts with stock 0, so redeeming even one is refused.
 */
const SOLD_OUT = '定制鼠标垫';

/**
 * A backpack entry. Users are compared by identity, so the entry must hold the same object as the
 * one in world.users. A null expire_at means the entry never runs out, and a null equipped_at
 * means it is not being worn.
 */
interface Owned {
  id: number;
  user: User;
  item: (typeof SHOP)[number];
  image_url: string;
  spec_label: string;
  expire_at: string | null;
  equipped_at: string | null;
  count: number;
  batches: number;
}

export default group((api, world) => {
  const owned: Owned[] = [];
  const sales: { id: number; user: User; item_name: string; image_url: string; points: number; created_at: string }[] =
    [];
  /** The claimed rewards, by user, task and day. */
  const claimed = new Set<string>();
  // The local calendar day. As it is part of the claim key, a new day makes yesterday's claims
  // stop matching without any clean-up.
  const today = () => new Date().toDateString();

  // Built once and then changed in place: redeem lowers stock and raises redeemed_count on these
  // same objects, so the item list shows the current figures.
  const items = SHOP.map((item, index) => {
    const [name, kind, points_cost, tag_code, specs] = item;
    // Only gift cards have a counted stock; null elsewhere means unlimited. The mug at index 10
    // starts with 3 + 10 = 13. Specs of an item start with the same number as the item itself.
    const limited = name === SOLD_OUT ? 0 : 3 + index;
    const stock = kind === 'gift_card' ? limited : null;
    return {
      id: index + 1,
      name,
      description: `<p>${name}，兑换后立即到账。</p><ul><li>兑换后不支持退换</li><li>可在背包中查看</li></ul>`,
      image_url: picture.goods(name),
      item_type_code: kind,
      item_type_name: KINDS[kind],
      tag_code,
      points_cost,
      stock,
      redeemed_count: Math.round(900_000 / points_cost) + index * 7,
      specs: specs.map(([label, cost, duration], place) => ({
        id: (index + 1) * 100 + place,
        label,
        duration: duration || undefined,
        unit: duration ? '天' : undefined,
        points_cost: cost,
        stock,
      })),
    };
  });

  // The index must be a valid SHOP position. Days are multiplied by the count, so two 7-day frames
  // give one entry that lasts 14 days, while 0 days gives no expiry. The returned entry is the
  // stored one, so callers can go on to adjust it.
  const own = (user: User, index: number, spec_label: string, days: number, count: number): Owned => {
    const item = SHOP[index] as Plan;
    const expire_at = days ? new Date(Date.now() + days * count * DAY).toISOString() : null;
    const image_url = items[index]?.image_url ?? '';
    const one = {
      id: world.nextId(),
      user,
      item,
      image_url,
      spec_label,
      expire_at,
      equipped_at: null,
      count,
      batches: 1,
    };
    owned.push(one);
    return one;
  };

  // Adds the sale at the front, so a fresh redemption comes before all earlier sales in both the
  // feed and the buyer's orders.
  const sell = (user: User, index: number, points: number, at = new Date()) => {
    const { name: item_name = '', image_url = '' } = items[index] ?? {};
    sales.unshift({ id: world.nextId(), user, item_name, image_url, points, created_at: at.toISOString() });
  };

  // Gives the feed up to twenty sample buyers, each 15 minutes further back than the one before:
  // index 4 is 3,600,000 ms, or one hour, ago. The remainder wraps round to the first item after
  // the twelfth.
  for (const [index, user] of [...world.users.values()].slice(3, 23).entries()) {
    sell(user, index % SHOP.length, 300, new Date(Date.now() - index * 900_000));
  }
  // Each user whose phone belongs to a seeded account starts with the 7-day frame at index 2.
  for (const user of world.users.values()) {
    if (accounts.some((account) => account.phone === user.phone)) own(user, 2, '7 天', 7, 1);
  }

  // Three gift cards with no expiry, marked as coming from two batches, which gives the backpack
  // an entry where the two counts differ.
  own(named(world, '夜航船'), 6, '一张', 0, 3).batches = 2;

  api.get('/api/points', ({ user, query }) => {
    const [start, end] = [query.get('start_date'), query.get('end_date')];
    const logs = user.ledger.filter(({ created_at }) => {
      // The Swedish locale writes dates as YYYY-MM-DD, so plain string comparison orders them.
      // Both ends are inclusive, and a missing one leaves that side open.
      const day = new Date(created_at).toLocaleDateString('sv');
      return (!start || day >= start) && (!end || day <= end);
    });
    const { list, ...page } = paged(logs, query, 10);
    // Local midnight written as an ISO string, the start of the period for today_earned.
    const midnight = new Date(new Date().setHours(0, 0, 0, 0)).toISOString();
    // The totals come from the whole ledger, not from the date filter. Spending is derived: 1000
    // earned with a balance of 700 means 300 spent.
    const balance = {
      balance: balanceOf(user),
      total_earned: earnedBy(user),
      today_earned: earnedBy(user, midnight),
      total_spend: earnedBy(user) - balanceOf(user),
      battle_levels: BATTLE_LEVELS,
    };
    return { balance, logs: list, ...page };
  });

  api.get('/api/points/daily-tasks', ({ user }) => ({
    tasks: TASKS.map(({ path, ...task }) => {
      const key = `${user.id}/${task.id}/${today()}`;
      // A claim made today wins over everything else. Login needs no recorded progress, so it is
      // claimable until it has been claimed.
      const status = claimed.has(key)
        ? 'done'
        : task.id === 'login' || user.tasks_done.has(task.id)
          ? 'claimable'
          : 'todo';
      return { ...task, icon: `/images/energy-supply/icon-task-${task.id}.svg`, status, action_payload: { path } };
    }),
    refresh_at: new Date(new Date().setHours(24, 0, 0, 0)).toISOString(),
  }));

  // Applies the same conditions as the task list, since a client may post without looking at the
  // status. The claim is recorded before the energy is given, and a second request on the same day
  // is then refused.
  api.post('/api/points/daily-tasks/{id}/claim', ({ user, path }) => {
    const task = TASKS.find((one) => one.id === path.id);
    const key = `${user.id}/${path.id}/${today()}`;
    if (!task) throw new Refusal('任务不存在', { status: 404 });
    if (claimed.has(key)) throw new Refusal('今日奖励已领取');
    if (task.id !== 'login' && !user.tasks_done.has(task.id)) throw new Refusal('任务尚未完成');
    claimed.add(key);
    giveEnergy(user, task.reward, task.id === 'login' ? 'login' : 'team_play', task.name.replace('\n', ''));
    return { reward: task.reward, balance: balanceOf(user) };
  });

  api.get('/api/shop/items', ({ query }) => paged(items, query, 10).list);

  api.open.get('/api/shop/feed', ({ query }) =>
    paged(sales, query, 8).list.map(({ id, user, item_name, image_url }) => ({
      id,
      user_id: user.id,
      nickname: user.nickname,
      avatar: user.avatar,
      item_name,
      image_url,
    })),
  );

  // The user is dropped from each order so that the full account object does not end up in the
  // reply.
  api.get('/api/shop/orders', ({ user, query }) =>
    paged(
      sales.filter((one) => one.user === user).map(({ user: _, ...order }) => order),
      query,
    ),
  );

  // The checks come first and the spending before any other change. If spendEnergy throws, stock,
  // sales and backpack are still as they were.
  api.post('/api/shop/redeem', ({ user, body }) => {
    const index = items.findIndex((one) => one.id === whole(body.item_id));
    const item = items[index];
    const quantity = whole(body.quantity) ?? 1;
    if (!item) throw new Refusal('商品不存在', { status: 404 });
    const spec = item.specs.find((one) => one.id === whole(body.spec_id));
    // An item with specs needs a valid one. An item without specs is accepted only when no spec_id
    // was sent at all.
    if (!spec && (item.specs.length > 0 || body.spec_id !== undefined)) throw new Refusal('商品规格不存在');
    const offer = spec ?? item;
    if (quantity < 1 || quantity > 99) throw new Refusal('兑换数量不正确');
    if (offer.stock !== null && quantity > offer.stock) throw new Refusal('库存不足');
    spendEnergy(user, offer.points_cost * quantity, 'shop_deduct', `兑换 ${item.name}`);
    // Stock is kept on both the spec and the item, so the two are brought level after each
    // purchase. With 9 left and 2 bought, both become 7.
    if (offer.stock !== null) {
      offer.stock -= quantity;
      item.stock = offer.stock;
    }
    item.redeemed_count += 1;
    sell(user, index, offer.points_cost * quantity);
    // A spec without days has an undefined duration, which becomes 0 here and so gives an entry
    // with no expiry.
    const { label = '', duration = 0 } = spec ?? {};
    // Accelerator time goes onto the user's seconds and never into the backpack. The hours are
    // read from the start of the label, so '10 小时' bought twice adds 10 × 3600 × 2 = 72,000; such
    // labels must begin with the number. A negative accelerator_seconds is left alone.
    if (item.item_type_code !== 'accelerator_time') own(user, index, label, duration, quantity);
    else if (user.accelerator_seconds >= 0) user.accelerator_seconds += Number.parseInt(label, 10) * 3600 * quantity;
  });

  // Expiry is worked out on reading: status turns to 2 once expire_at has passed, and the stored
  // entry stays unchanged. Entries without an expiry keep status 1.
  const backpack = (user: User) =>
    owned
      .filter((one) => one.user === user)
      .map(({ id, item: [item_name, kind], image_url, spec_label, expire_at, equipped_at, count, batches }) => ({
        id,
        item_name,
        item_type_code: kind,
        item_type_name: KINDS[kind],
        image_url,
        spec_label,
        status: expire_at && Date.parse(expire_at) < Date.now() ? 2 : 1,
        expire_at,
        equipped_at,
        is_equippable: kind === 'avatar_frame',
        stack_count: count,
        stack_batch_count: batches,
      }));

  api.get('/api/shop/backpack', ({ user }) => backpack(user));
  api.get('/api/shop/entitlements', ({ user }) => backpack(user));

  // Looks only among the user's own entries, so another person's item id gives the same 404 as an
  // unknown one.
  const frameOf = (user: User, id: string): Owned => {
    const found = owned.find((one) => one.user === user && one.id === whole(id));
    if (!found) throw new Refusal('物品不存在', { status: 404 });
    if (found.item[1] !== 'avatar_frame') throw new Refusal('该物品不可使用');
    return found;
  };

  // Goes through all of the user's entries so that at most one frame is worn. Without a second
  // argument no entry matches, which takes everything off and empties avatar_frame.
  const wear = (user: User, worn?: Owned): void => {
    for (const one of owned) if (one.user === user) one.equipped_at = one === worn ? new Date().toISOString() : null;
    user.avatar_frame = worn?.image_url ?? '';
  };

  own(named(world, '橘子汽水'), 3, '30 天', 30, 1);

  // These three start out wearing a frame that never expires. The loop has to stay below own and
  // wear, which are constants and cannot be called before they are set.
  for (const [name, index] of [
    ['阿飞', 0],
    ['鲸落', 1],
    ['橘子汽水', 2],
  ] as const) {
    const user = named(world, name);
    wear(user, own(user, index, '永久', 0, 1));
  }

  api.post('/api/shop/entitlements/{id}/equip', ({ user, path }) => wear(user, frameOf(user, path.id)));
  api.post('/api/shop/entitlements/{id}/unequip', ({ user, path }) => {
    // Called only for its refusals: the id must be a frame this user owns.
    frameOf(user, path.id);
    wear(user);
  });
});
