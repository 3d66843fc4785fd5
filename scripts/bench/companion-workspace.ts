/*
 * Measures the companion workspace in the running application: how long a change of tab takes, and
 * what a key costs in the skill description of a coach with 20 games. The games are added to the
 * service's world before sign-in. Scripts are counted while the workspace is still closed, as
 * opening it may load them.
 */
import { type Coach, coachAt, type GameProfile } from '../../standins/service/rules/marketplace.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import { type Figure, median } from './figure.ts';
import { countLoadedScripts } from './loaded-scripts.ts';

/**
 * Ends on a different tab from the first, so the first click of the next round is again a change.
 */
const TABS = ['订单管理', '评价管理', '服务资料', '收益与提现', '信用中心', '服务细则', '工作台'];
/** Strings found only in the code of the wizard, its terms and the workspace. */
const LATER_TEXTS = ['ZOVO COMPANION', '重要须知', '陪玩工作台'];
const TYPED = 'patient support player, clear calls, no pressure';

function offerTwentyGames(coach: Coach): void {
  const first = coach.game_profiles[0] as GameProfile;
  // The copies are named by the length at the time: from one profile, they run from 游戏 1 to 游戏 19.
  // They are shallow, so nested values are shared with the first profile.
  while (coach.game_profiles.length < 20)
    coach.game_profiles.push({ ...first, game: `游戏 ${coach.game_profiles.length}` });
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  offerTwentyGames(coachAt(application.service.world, 501));
  const main = await application.signIn(accounts[1]);
  await main.getByText('陪玩服务', { exact: true }).click();
  const open = main.getByRole('button', { name: '陪玩后台' });
  await open.waitFor();
  await main.waitForTimeout(1000);
  const loadedEarly = await countLoadedScripts(main, LATER_TEXTS);
  await open.click();

  const times = TABS.map((): number[] => []);
  for (let round = 0; round < 3; round += 1) {
    for (const [index, name] of TABS.entries()) {
      const time = await main.getByRole('tab', { name }).evaluate(async (tab: HTMLElement) => {
        const start = performance.now();
        tab.click();
        // A timeout set in a frame callback runs after that frame's layout and paint, so both
        // count.
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
        return performance.now() - start;
      });
      times[index]?.push(time);
      await main.waitForTimeout(200);
    }
  }
  // The median of each tab comes first, so one slow round does not decide: 30, 90 and 32 ms count
  // as 32.
  const slowestTab = Math.max(...times.map(median));

  await main.getByRole('tab', { name: '服务资料' }).click();
  await main.getByLabel('技能介绍', { exact: true }).click();
  await main.waitForTimeout(500);
  const processorTime = await watchProcessor(main);
  const perKey: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const start = await processorTime();
    await main.keyboard.type(TYPED, { delay: 40 });
    // The text has 48 characters, so 0.24 s gives 5 ms a key.
    perKey.push((((await processorTime()) - start) * 1000) / TYPED.length);
  }
  await application.close();

  return [
    { name: 'Workspace: the slowest change of tab', value: slowestTab, unit: 'ms', aim: 50 },
    {
      name: 'Workspace: main-thread time of a key in the editor with 20 games',
      value: median(perKey),
      unit: 'ms',
      aim: 8,
    },
    {
      name: 'Workspace: its and the wizard’s scripts loaded with the pane',
      value: loadedEarly,
      unit: 'files',
      aim: 0,
    },
  ];
}
