/*
 * Measures a text channel in a guild of 5,000 members: switching channels, rows redrawn by a new
 * message or an unchanged poll, and typing in the search. The guild is filled up before the
 * sign-in, but the switches are timed while each channel has just 20 messages. One channel then
 * grows to 5,000 for the remaining steps. `switchTo` and `typing` keep their clocks inside the
 * page, and `rowsRedrawn` compares what React has stored on the rows before and after some work.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { join } from '../../standins/service/rules/guilds.ts';
import { addUser } from '../../standins/service/rules/people.ts';
import { vastAccount } from '../../standins/service/seed/people.ts';
import type { Guild } from '../../standins/service/world.ts';
import { startApplication } from './application.ts';
import { type Figure, median } from './figure.ts';

const ROUNDS = 10;
/**
 * The size of both the member list and the long channel.
 */
const MANY = 5000;
const CHANNELS = ['1 区聊天 1', '1 区聊天 2'] as const;
const MESSAGES = 'ol[aria-label=消息]';
const MEMBERS = 'ul[aria-label=成员]';

/** From the press in the sidebar to the frame that shows the channel's rows and members. */
const switchTo = (page: Page, name: string) =>
  page.evaluate(
    async ([wanted, messages, members]) => {
      const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
      // The messages name their channel, so rows left over from the previous channel don't count
      // as shown.
      const isShown = () =>
        document.querySelector(messages)?.textContent?.includes(`${wanted} 的消息`) &&
        document.querySelector(`${members} button`);
      const row = [...document.querySelectorAll<HTMLElement>('aside li button')].find(
        (one) => one.textContent === wanted,
      );
      const start = performance.now();
      row?.click();
      while (!isShown()) await frame();
      await frame();
      return performance.now() - start;
    },
    [name, MESSAGES, MEMBERS] as const,
  );

/** How many rows of both lists re-render during the work, judged by the props that React stores on each element. */
async function rowsRedrawn(page: Page, work: () => Promise<unknown>): Promise<number> {
  // The handle keeps the props objects in the page. Copies sent to the test process would lose the
  // identity that the comparison rests on.
  const drawnProps = () =>
    page.evaluateHandle(
      (lists) =>
        lists.map((rows) =>
          [...document.querySelectorAll(rows)].map(
            (row) => Object.entries(row).find(([name]) => name.startsWith('__reactProps'))?.[1],
          ),
        ),
      [`${MESSAGES} > li > div`, `${MEMBERS} > li > div`],
    );
  const before = await drawnProps();
  await work();
  // Leaves time for the rendering that follows the work.
  await sleep(500);
  return (await drawnProps()).evaluate((after, before) => {
    // NaN if a list's rows or their props weren't found, since a count of 0 would then prove nothing.
    if (before.some((rows) => rows.length === 0 || rows.includes(undefined))) return Number.NaN;
    const old = before.flat();
    // A row that rendered again holds a new props object, and so does an added row. One new
    // message therefore gives 1 even if no old row is touched.
    return after.flat().filter((props) => !old.includes(props)).length;
  }, before);
}

/** Scrolls the member list to its end until the last page has loaded. */
async function loadAllMembers(page: Page): Promise<void> {
  const list = page.locator(MEMBERS);
  // The highest number belongs to the last person added in `measure`, so both must go by `MANY`.
  while (!(await list.textContent())?.includes(`路人 ${MANY}`)) {
    await list.evaluate(({ parentElement: view }) => view?.scrollTo(0, view.scrollHeight));
    await sleep(100);
  }
}

/**
 * The median time from a key until its results are laid out. Not the page's processor time, which in this guild is
 * mostly that of polling its voice channels.
 */
async function typing(page: Page): Promise<number> {
  const times: number[] = [];
  // The field goes through 1, 12, 123, 12, 1, 14, 145, 14, 1 and empty, so the next call starts
  // from an empty field again.
  for (const key of '123<<45<<<') {
    await sleep(300);
    const time = await page.getByPlaceholder('搜索聊天或成员').evaluate(async (field, typed) => {
      field.focus();
      const start = performance.now();
      // Edits the field as typing would, with its input event, and returns once the handlers have
      // run.
      document.execCommand(typed === '<' ? 'delete' : 'insertText', false, typed);
      // Gives queued microtasks their turn, in which React renders updates from such events.
      await Promise.resolve();
      // Reading a box forces the pending style and layout work, so that it falls within the time.
      document.body.getBoundingClientRect();
      return performance.now() - start;
    }, key);
    times.push(time);
    // Deletions skip this wait, since the last one leaves nothing to search for.
    if (key !== '<') await page.getByText(/^找到 \d+ 条结果$/).waitFor();
  }
  return median(times);
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const { world, url } = application.service;
  const guild = [...world.guilds.values()].find(({ name }) => name === '千人开黑大厅') as Guild;
  // Copied before the others join, so the messages come from members that the guild already had.
  const speakers = [...guild.members.keys()];
  for (let count = speakers.length + 1; count <= MANY; count += 1) {
    join(world, guild, addUser(world, { id: 100_000 + count, nickname: `路人 ${count}`, bio: `第 ${count} 个来的` }));
  }
  let said = 0;
  async function say(channel: string, count: number) {
    const group = `ch_${guild.channels.find(({ name }) => name === channel)?.id}`;
    for (let left = count; left > 0; left -= 1) {
      said += 1;
      // The index runs from 1 to 40, so the first member never speaks. The number in the text goes
      // on across both channels.
      const body = { who: speakers[1 + (said % 40)], group, text: `${channel} 的消息 ${said}` };
      // Waiting for each answer keeps the messages in their numbered order.
      await (await fetch(`${url}/standin/say`, { method: 'POST', body: JSON.stringify(body) })).text();
    }
  }
  for (const channel of CHANNELS) await say(channel, 20);

  const main = await application.signIn(vastAccount);
  await main.getByRole('button', { name: guild.name }).click();
  await main.getByRole('button', { name: CHANNELS[1], exact: true }).waitFor();
  const switches: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    // The last round is odd and ends on the second channel, which the steps below fill and watch.
    switches.push(await switchTo(main, CHANNELS[round % 2] as string));
    await sleep(400);
  }

  // With the 20 from before this makes 5,000 in the channel. The counter then stands at 5,020, the
  // number awaited next.
  await say(CHANNELS[1], MANY - 20);
  await main.locator(MESSAGES).getByText(`的消息 ${said}`).waitFor();
  await loadAllMembers(main);
  const byMessage = await rowsRedrawn(main, () => say(CHANNELS[1], 1));
  // The work is just waiting for the page's own poll to answer.
  const byPoll = await rowsRedrawn(main, () => main.waitForResponse(/members\?page=25&/));

  await main.getByRole('button', { name: '频道搜索' }).click();
  const inMessages = await typing(main);
  await main.getByRole('tab', { name: '成员' }).click();
  await loadAllMembers(main);
  const inMembers = await typing(main);

  await application.close();
  return [
    { name: 'Switching between two text channels', value: median(switches), unit: 'ms', aim: 100 },
    { name: 'Rows redrawn by a message among 5,000 rows and members', value: byMessage, unit: 'rows', aim: 1 },
    { name: 'Rows redrawn by an unchanged poll of 5,000 members', value: byPoll, unit: 'rows', aim: 0 },
    { name: 'A key in the search of 5,000 messages', value: inMessages, unit: 'ms', aim: 16 },
    { name: 'A key in the search of 5,000 members', value: inMembers, unit: 'ms', aim: 16 },
  ];
}
