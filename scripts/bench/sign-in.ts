import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication } from './application.ts';
import { type Figure, median } from './figure.ts';

const ROUNDS = 7;

/** From the press on "登录" to the main window with its title bar. */
export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const login = await application.visiblePage('/login');
    await login.getByRole('tab', { name: '账号登录' }).click();
    await login.getByLabel('手机号码').fill(accounts[0].phone);
    await login.getByLabel('密码').fill(accounts[0].password);
    const start = performance.now();
    await login.getByRole('button', { name: '登录', exact: true }).click({ noWaitAfter: true });
    const main = await application.visiblePage('/discover');
    // Checked at every frame: a locator's `waitFor` backs off to one check in 500 ms.
    await main.waitForFunction(() => document.body.textContent.includes('搜索社区...'));
    times.push(performance.now() - start);
    // Deferred: the call closes the page, so `evaluate` would never return.
    await main.evaluate('localStorage.clear(); void setTimeout(auth.logout)');
  }
  await application.close();
  return [{ name: 'From a repeated sign-in to the drawn main window', value: median(times), unit: 'ms', aim: 700 }];
}
