import { addApplication, addBounty, type Bounty, BountyStatus } from '../../standins/service/rules/bounties.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import { type Figure, median } from './figure.ts';
import { countLoadedScripts } from './loaded-scripts.ts';

const TITLE = '两百人报名的悬赏';
const REASON = 'the player left after one hour and never answered again '.repeat(2);
/** One text of each view that the hall opens. */
const VIEW_TEXTS = ['正在同步悬赏状态', '报名者列表', '托管赏金并发布', '报名须知', '我发布的悬赏状态', '履约评价'];

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const { world } = application.service;
  const seeded = world.bounties.find(({ id }) => id === 810) as Bounty;
  const bounty = addBounty(world, seeded.publisher, { ...seeded, id: 899, title: TITLE, applications: [] });
  for (const user of [...world.users.values()].slice(10, 210)) addApplication(world, bounty, user, '现在就有空。');

  const main = await application.signIn(accounts[0]);
  await main.locator('button:has-text("任务悬赏")').click();
  const opener = main.getByRole('article', { name: TITLE }).getByText('查看详情');
  await opener.waitFor();
  await main.waitForTimeout(1000);
  const loadedWithHall = await countLoadedScripts(main, VIEW_TEXTS);

  /** From the list's response to the first frame in which an applicant can be chosen. */
  const openDetail = () =>
    opener.evaluate(async (element: HTMLElement) => {
      const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
      // Entries of the previous round would otherwise match the filter below.
      performance.clearResourceTimings();
      element.click();
      while (!document.querySelector('[aria-label="报名者"] li > div > div > button:enabled')) await frame();
      // The button was found inside a frame callback, before that frame was painted; the next
      // callback comes after it.
      await frame();
      const reads = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      const answers = reads.filter(({ name }) => name.includes('/api/bounties/899'));
      // Counts from the last answer to end. Without a matching request the maximum is -Infinity
      // and the result Infinity.
      return performance.now() - Math.max(...answers.map(({ responseEnd }) => responseEnd));
    });
  const openings: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    openings.push(await openDetail());
    await main.keyboard.press('Escape');
    await main.getByRole('dialog').waitFor({ state: 'detached' });
  }

  await openDetail();
  // Changes the service's own object while the detail is open; the click below waits for the
  // arbitration button.
  Object.assign(bounty, { status: BountyStatus.Active, selected: bounty.applications[0] });
  await main.getByRole('button', { name: '申请平台仲裁' }).click();
  await main.waitForTimeout(500);
  const processorTime = await watchProcessor(main);
  const start = await processorTime();
  await main.keyboard.type(REASON, { delay: 20 });
  // The reason has 112 characters, so 0.448 s of processor time gives 4 ms a key.
  const perKey = (((await processorTime()) - start) * 1000) / REASON.length;
  await application.close();

  return [
    { name: 'Bounties: detail with 200 applicants after its answers', value: median(openings), unit: 'ms', aim: 100 },
    { name: 'Bounties: main-thread time of a key in the arbitration reason', value: perKey, unit: 'ms', aim: 8 },
    { name: 'Bounties: scripts of its views loaded with the hall', value: loadedWithHall, unit: 'files', aim: 0 },
  ];
}
