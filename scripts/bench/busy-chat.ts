import { setTimeout as sleep } from 'node:timers/promises';
import { accounts } from '../../standins/service/seed/people.ts';
import type { User } from '../../standins/service/world.ts';
import { startApplication, watchProcessor } from './application.ts';
import { type Figure, median } from './figure.ts';

const ROUNDS = 5;
const TEXTS = [
  '再来一把？',
  '等我**五分钟**，吃口饭',
  '攻略在 https://zovo.example/guide 自己看',
  '这把打野一直在下路，\n中路没人管',
];

/** Up to 12 kB each: texts over the rendering limits, and texts just within them. */
const HOSTILE = [
  `${'~~a '.repeat(1400)}${'a~~ '.repeat(1400)}`,
  `${'|a'.repeat(250)}\n${'|-'.repeat(250)}\n${'a\n'.repeat(260)}`,
  `${'|a'.repeat(20)}\n${'|-'.repeat(20)}\n${'a\n'.repeat(22)}`,
  `_${'https://zovo.example/a'.repeat(540)}`,
  'https://zovo.example/a '.repeat(240),
  '- a\n'.repeat(300),
  'a\n'.repeat(6000),
  '!['.repeat(6000),
  '![](a)'.repeat(24),
];

/** The main-thread time of the chat window under a flood of incoming messages. */
export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const { users, push } = application.service.world;
  const idOf = (name: string) => ([...users.values()].find(({ nickname }) => nickname === name) as User).id;
  const account = accounts[0];
  const send = (name: string, text: string) =>
    void push.emit('direct-message', { from: idOf(name), to: idOf(account.nickname), data: { text } });
  let said = 0;
  const say = async (name: string, count: number, pause: number) => {
    for (let index = 0; index < count; index += 1) {
      said += 1;
      send(name, `${TEXTS[said % TEXTS.length]} #${said}`);
      await sleep(pause);
    }
  };

  await say('阿飞', 30, 0);
  await say('橘子汽水', 30, 0);
  const main = await application.signIn(account);
  await main.getByRole('button', { name: '消息', exact: true }).click();
  const chat = await application.visiblePage('/chat');
  const row = (name: string) => chat.getByRole('navigation', { name: '会话' }).getByText(name, { exact: true });
  await row('橘子汽水').click();
  await chat.locator('[contenteditable]').waitFor();
  const processor = await watchProcessor(chat);

  /** The median of the milliseconds that one of `count` steps costs. */
  async function cost(count: number, work: () => Promise<void>, prepare?: () => Promise<void>): Promise<number> {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      await prepare?.();
      const before = await processor();
      await work();
      await sleep(400);
      times.push((1000 * ((await processor()) - before)) / count);
    }
    return median(times);
  }

  const live = await cost(15, () => say('橘子汽水', 15, 200));
  const burst = await cost(200, () => say('橘子汽水', 200, 4));
  await chat.getByRole('list', { name: '消息' }).getByText(`#${said}`).waitFor();

  // By position: a locator would search the page on its own thread.
  const places = await Promise.all(['阿飞', '橘子汽水'].map((name) => row(name).boundingBox()));
  const change = await cost(6, async () => {
    for (const place of [...places, ...places, ...places]) {
      await chat.mouse.click((place?.x ?? 0) + 10, (place?.y ?? 0) + 10);
      await sleep(400);
    }
  });
  const hostile: number[] = [];
  /** Scrolls the previous message out of view, so that each is measured alone. */
  const clear = () => say('橘子汽水', 16, 0).then(() => sleep(600));
  for (const text of HOSTILE) hostile.push(await cost(1, async () => send('橘子汽水', text), clear));
  await application.close();
  // The first three aims are 75, 55 and 80 % of what these cost with a list that measured each row as it came.
  return [
    { name: 'Main-thread time of a live message in the open conversation', value: live, unit: 'ms', aim: 14.6 },
    { name: 'Main-thread time of a message in a burst of 200', value: burst, unit: 'ms', aim: 2 },
    { name: 'Main-thread time of a change of conversation', value: change, unit: 'ms', aim: 49 },
    {
      name: 'Main-thread time of the costliest of some hostile messages',
      value: Math.max(...hostile),
      unit: 'ms',
      aim: 50,
    },
  ];
}
