// The seeded chat history.
import { TYPES } from '../../ui/messaging/session/sdk.ts';
import { picture } from '../service/art/picture.ts';
import type { User, World } from '../service/world.ts';
import type { Cloud, Log } from './cloud.ts';

/** Minutes ago, the sender, and the content: a text, or the payload of a custom message. */
type Line = [minutes: number, who: string, what: string | object];

/**
 * In minutes, like the first item of each line: `2 * DAY + 95` is 2975 minutes ago, or two days,
 * one hour and 35 minutes.
 */
const DAY = 1440;
const ME = '夜航船';

/**
 * Keyed by the other person's nickname, with lines from oldest to newest. `unread` counts back
 * from the end, so that many last lines must come from the other person: own messages don't count
 * as unread.
 */
const DIRECT: Record<string, { unread?: number; lines: Line[] }> = {
  橘子汽水: {
    unread: 2,
    lines: [
      [2 * DAY + 95, '橘子汽水', '周五的五排还差一个上单，你来不来？'],
      [2 * DAY + 90, ME, '来，不过我只会石头人'],
      [2 * DAY + 89, '橘子汽水', '石头人好啊，能开团就行'],
      [2 * DAY + 84, ME, '[gamecard]{"gameName":"英雄联盟","value":"夜航船#2046"}[/gamecard]'],
      [DAY + 130, '橘子汽水', '昨天那把大龙团我看了三遍回放，你那个大真的绝'],
      [DAY + 128, ME, '蒙的，闪现都交错方向了'],
      [26, ME, '今晚还打吗？'],
      [9, '橘子汽水', '打！阿飞和小满已经在语音里了'],
      [8, '橘子汽水', '你吃完饭直接进**五排上分**就行'],
    ],
  },
  阿飞: {
    lines: [
      [3 * DAY + 40, '阿飞', '你那个耳机是什么型号来着'],
      [3 * DAY + 31, ME, '就是之前说的那副，降噪一般，胜在戴着不夹头'],
      [3 * DAY + 30, '阿飞', '懂了，今晚下单'],
      [55, '阿飞', '到了到了，脚步声终于能听出左右了'],
      [50, ME, '恭喜，以后被抓不能再怪耳机了'],
    ],
  },
  丁满: {
    unread: 1,
    lines: [
      [DAY + 400, ME, '航天基地那张图你一般走哪边撤？'],
      [DAY + 392, '丁满', '东边管道，人少，就是要带够绷带'],
      [DAY + 391, '丁满', '千万别贪最后那个保险箱'],
      [210, '丁满', '晚点带你跑两把，我背包里还有三张卡'],
    ],
  },
  柚子茶: {
    lines: [
      [4 * DAY, '柚子茶', '夜校今晚讲急停，九点开始，别迟到'],
      [4 * DAY - 3, ME, '收到，作业没写完可以来吗'],
      [4 * DAY - 5, '柚子茶', '可以，来了当场练'],
    ],
  },
  小满: {
    lines: [[5 * DAY, '小满', '你好，我是夜猫子那边的辅助，加个好友方便一起排～']],
  },
};

/**
 * Each key must equal the name of a channel in the seeded guild; lines under another name are
 * skipped.
 */
const CHANNELS: Record<string, Line[]> = {
  公告: [
    [6 * DAY, '橘子汽水', '本周六晚八点内战，十个人，输的队请大家喝奶茶。想来的在 #开黑招募 里留个位置。'],
    [DAY + 60, '橘子汽水', '内战名单已满，替补还可以报。'],
  ],
  闲聊大厅: [
    [DAY + 300, '可乐不加冰', '有人和我一样，打开游戏先听十分钟登录音乐吗'],
    [DAY + 296, '鲸落', '我单曲循环了一下午'],
    [DAY + 290, '阿飞', '新版本野区又改了，我的路线全废了'],
    [DAY + 288, '小满', '你的路线本来也不怎么样'],
    [DAY + 287, '阿飞', '……'],
    [180, '南瓜', '食堂今天有糖醋排骨，所以我迟到了，对不起'],
    [176, '橘子汽水', '原谅你了，下次带一份'],
    [64, '可乐不加冰', '大乱斗缺一，来个不嫌弃我的'],
    [61, ME, '我嫌弃，但是我来'],
    [33, '小满', '刚才那把谁拍照了，最后一座塔的血量我要裱起来'],
    [32, '阿飞', '拍了，等我找找'],
  ],
  开黑招募: [
    [150, '可乐不加冰', '铂金以上，缺中单和辅助，有麦，输三把就散'],
    [120, '小满', '辅助在，八点半以后有空'],
  ],
  五排上分: [
    [21, '阿飞', '可乐你把画面开一下，我看看你怎么出的装'],
    [20, '可乐不加冰', '开了，不许笑'],
    [11, '小满', '室友睡了，我先打字，听得到你们'],
  ],
};

/**
 * A custom message carries its object as a JSON string in `data`.
 */
const contentOf = (what: Line[2]) =>
  typeof what === 'string'
    ? { type: TYPES.MSG_TEXT, payload: { text: what } }
    : { type: TYPES.MSG_CUSTOM, payload: { data: JSON.stringify(what) } };

export function seedConversations(cloud: Cloud, world: World): void {
  const people = new Map([...world.users.values()].map((user) => [user.nickname, user]));
  // A name that belongs to no user, such as the empty one in the welcome notice, becomes the
  // administrator.
  const id = (name: string) => String((people.get(name) as User | undefined)?.id ?? 'administrator');
  // In whole seconds, the unit `Cloud.post` uses for its own default time.
  const ago = (minutes: number) => Math.floor(Date.now() / 1000) - minutes * 60;
  const home = [...world.guilds.values()].find(({ name }) => name === '峡谷夜猫子');
  if (!people.has(ME) || !home) return;

  const say = (log: Log, lines: Line[]) => {
    // The cloud numbers messages in the order they are posted, whatever their time, so the lines
    // must be in order already.
    for (const [minutes, who, what] of lines) cloud.post(log, id(who), { ...contentOf(what), time: ago(minutes) });
  };
  for (const [name, lines] of Object.entries(CHANNELS)) {
    const channel = home.channels.find((one) => one.name === name);
    // The guild's member keys become strings because the cloud compares user ids as strings.
    if (channel) say(cloud.addGroup(`ch_${channel.id}`, name, [...home.members.keys()].map(String)), lines);
  }
  const photo = picture.banner('英雄联盟', 640, 360);
  // Must follow the loop above, which creates the channel's group. The picture, 30 minutes old,
  // then comes after the hall's last line, 32 minutes old.
  const hall = cloud.group(`ch_${home.channels.find(({ name }) => name === '闲聊大厅')?.id}`);
  if (hall) {
    const image = {
      // Read with each answer: the service doesn't listen yet.
      get url() {
        return `${world.url}/storage/${photo}`;
      },
      size: 30_000,
      width: 640,
      height: 360,
    };
    const payload = { imageInfoArray: [image] };
    cloud.post(hall, id('阿飞'), { type: TYPES.MSG_IMAGE, payload, time: ago(30) });
  }

  const notices = cloud.direct(id(ME), 'administrator');
  say(notices, [
    [
      7 * DAY,
      '',
      {
        msg_type: 'system.notification',
        notification_id: 1,
        title: '欢迎来到 ZOVO',
        content: '先去发现页找个合得来的服务器，再戴上耳机说声晚上好。',
        image_url: '/images/chat/icons/icon-system-message.svg',
        action_text: '去逛逛',
        zovo_url: 'zovo://discover',
      },
    ],
  ]);
  cloud.markRead(id(ME), notices);

  // The oldest conversation first, since the list is ordered by the last message posted.
  const conversations = Object.entries(DIRECT).sort(
    ([, a], [, b]) => (b.lines.at(-1)?.[0] ?? 0) - (a.lines.at(-1)?.[0] ?? 0),
  );
  // Sorting by the minutes of the last line puts 7200 first and 8 last, so the most recent
  // conversation gets the highest order and heads the list.
  for (const [peer, { unread = 0, lines }] of conversations) {
    const log = cloud.direct(id(ME), id(peer));
    say(log, lines);
    // Marks the whole log as read for both members; the next line then takes back part of it for
    // one of them.
    for (const user of log.members) cloud.markRead(user, log);
    // Sequence numbers in a new log start at 1, so the last one read is the length minus the
    // unread. With nine lines and two unread it is 7, which leaves 8 and 9.
    log.read.set(id(ME), lines.length - unread);
  }
}
