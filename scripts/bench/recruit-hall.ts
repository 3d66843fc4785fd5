/*
 * Measures how fast a recruiting hall with 200 rooms draws a newly filtered list, and whether
 * polls with unchanged answers redraw its cards. The room list is answered by a route handler with
 * the same rooms each time, so any redraw during the watch isn't caused by new data. The filters
 * are pressed first, and the count of redraws is then compared before and after a quiet wait.
 */
import type { Page } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication } from './application.ts';
import { countCardRedraws } from './card-redraws.ts';
import { type Figure, median } from './figure.ts';

const ROOMS = 200;
/**
 * These serve both as the tags of each room and as the filter buttons to press.
 */
const TAGS = ['排位赛', '大乱斗', '匹配', '双排', '五排'];
/** Long enough for two polls. */
const WATCH_MS = 11_000;
const LIST = '[aria-label=房间]';

const rooms = Array.from({ length: ROOMS }, (_, place) => ({
  id: `room_${place}`,
  room_name: `第${place + 1}车`,
  game: '英雄联盟',
  tags: TAGS,
  current_players: 3,
  owner_nickname: '车主',
  members: [1, 2, 3].map((user_id) => ({ user_id })),
}));

/** Each added tag requests an uncached list. Times from the response's last byte to the frame that shows its cards. */
const timeFilter = (page: Page, tag: string) =>
  page.getByRole('button', { name: tag, exact: true }).evaluate(async (chip: HTMLElement, list) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    // Drops earlier requests, so that the answer found below belongs to this press.
    performance.clearResourceTimings();
    chip.click();
    do await frame();
    while (!document.querySelector(`${list} article`));
    // Moves past the paint of the frame in which the cards were found.
    await new Promise((resolve) => setTimeout(resolve));
    const answers = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    // Both times are on the page's clock. Without a matching request the result is NaN, not a
    // believable time.
    return performance.now() - (answers.findLast(({ name }) => name.includes('tags='))?.responseEnd ?? Number.NaN);
  }, LIST);

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[0]);
  await main.getByRole('article', { name: '熟人局' }).waitFor();
  await main.route('**/api/rooms?*exclude_full*', (route) =>
    route.fulfill({ headers: { 'access-control-allow-origin': '*' }, json: { code: 0, data: rooms } }),
  );
  // Init scripts run when a document is created, so this must precede the navigation for the
  // counter to see the first render.
  await main.addInitScript(countCardRedraws(LIST));
  await main.goto(new URL('/channels/110/recruit', main.url()).href);
  await main.getByText(`${ROOMS}个房间`).waitFor();

  const times: number[] = [];
  for (const tag of TAGS) times.push(await timeFilter(main, tag));
  // Redraws that still follow from the last filter must be over before the starting count is read.
  await main.waitForTimeout(1000);
  const drawn = await main.evaluate<number>('redraws');
  await main.waitForTimeout(WATCH_MS);
  // NaN if the counter missed the first render, since a count of 0 would then prove nothing.
  const redraws = drawn > 0 ? (await main.evaluate<number>('redraws')) - drawn : Number.NaN;

  await application.close();
  return [
    { name: `Drawing a hall of ${ROOMS} rooms after its answer`, value: median(times), unit: 'ms', aim: 100 },
    { name: 'Cards of the hall drawn again by two unchanged polls', value: redraws, unit: '', aim: 0 },
  ];
}
