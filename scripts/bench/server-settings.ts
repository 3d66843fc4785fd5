/*
 * Measures the server settings of a guild with 5,000 members and just over 100 roles: a permission
 * switch, the first drawing of the member tab and a key in the member search. The guild is filled
 * directly in the service's world before the sign-in. `slowestInput` collects times inside the
 * page while the test process clicks or types.
 */
import type { Page } from 'playwright-core';
import { addRole, join } from '../../standins/service/rules/guilds.ts';
import { addUser } from '../../standins/service/rules/people.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import type { Guild } from '../../standins/service/world.ts';
import { startApplication } from './application.ts';
import type { Figure } from './figure.ts';

/** The slowest of the presses and keys that the action makes, each until the frame after it. */
async function slowestInput(page: Page, type: 'click' | 'input', action: () => Promise<unknown>): Promise<number> {
  // The handle keeps the array in the page, where the listener goes on adding to it, until
  // `jsonValue` copies it out.
  const times = await page.evaluateHandle((name) => {
    const taken: number[] = [];
    const time = () => {
      const start = performance.now();
      requestAnimationFrame(() => setTimeout(() => taken.push(performance.now() - start)));
    };
    // Listening in the capture phase on the window starts the clock before the handlers further
    // down, so their work is included.
    addEventListener(name, time, true);
    return taken;
  }, type);
  await action();
  // The last event's time is added only after its frame, so reading at once could miss it.
  await page.waitForTimeout(300);
  return Math.max(...(await times.jsonValue()));
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const { world } = application.service;
  const guild = world.guilds.get('101') as Guild;
  // Stops at 101 roles, so indexes 0 to 100 exist for the members below.
  while (guild.roles.length <= 100) addRole(world, guild, { name: `角色 ${guild.roles.length}` });
  for (let id = 50_000; guild.members.size < 5000; id += 1) {
    // One id in four gets a role. Its index runs from 2 to 100: id 50,000 leaves 5 when divided by
    // 99 and takes index 7.
    const role_ids = id % 4 ? [] : [guild.roles[2 + (id % 99)]?.id ?? ''];
    const user = addUser(world, { id, nickname: `成员${id}` });
    join(world, guild, user, { role_ids, joined_at: (id * 7919) % 1e9 });
  }

  const page = await application.signIn(accounts[1]);
  await page.getByRole('navigation').getByRole('button', { name: guild.name }).click();
  await page.getByLabel('打开服务器菜单').click();
  await page.getByText('服务器设置').click();
  await page.getByRole('button', { name: '角色权限' }).click();
  const permission = page.getByRole('switch', { name: '管理频道' });
  await permission.waitFor();
  await page.waitForTimeout(500);
  const switched = await slowestInput(page, 'click', async () => {
    // An even number of clicks leaves the permission as it was.
    for (let round = 0; round < 4; round += 1) await permission.click();
  });

  const drawn = await page.getByRole('button', { name: '服务器成员' }).evaluate(async (tab: HTMLElement) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    performance.clearResourceTimings();
    tab.click();
    while (!document.querySelector('[role=dialog] [aria-label=成员] li')) await frame();
    await frame();
    const answer = performance.getEntriesByType('resource').find(({ name }) => name.endsWith('/members'));
    // Counting from the end of the answer leaves out the time that the service needs for it.
    return performance.now() - (answer as PerformanceResourceTiming).responseEnd;
  });
  const search = page.getByPlaceholder('搜索昵称/ID');
  // The delay keeps the four keys apart, so that each is timed to a frame of its own.
  const typed = await slowestInput(page, 'input', () => search.pressSequentially('5123', { delay: 150 }));

  await application.close();
  return [
    { name: '5,000 members, from their answer to the drawn tab', value: drawn, unit: 'ms', aim: 150 },
    { name: 'A key in their search', value: typed, unit: 'ms', aim: 50 },
    { name: 'A permission switch beside 100 roles', value: switched, unit: 'ms', aim: 50 },
  ];
}
