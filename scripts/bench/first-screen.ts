import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication } from './application.ts';
import type { Figure } from './figure.ts';

interface FirstContent {
  ms: number;
  scripts: string[];
}

/** When the page had its first content, and the scripts that it had loaded by then. */
const FIRST_CONTENT = `new Promise((resolve) =>
  new PerformanceObserver((list) => {
    const paint = list.getEntriesByName('first-contentful-paint')[0];
    if (!paint) return;
    const scripts = performance.getEntriesByType('resource').filter((file) => file.responseEnd < paint.startTime);
    resolve({ ms: paint.startTime, scripts: scripts.map((file) => new URL(file.name).pathname).filter((name) => name.endsWith('.js')) });
  }).observe({ type: 'paint', buffered: true }))`;

async function measurePage(name: string, page: Page, aim: number): Promise<Figure[]> {
  const rounds: FirstContent[] = [];
  for (let round = 0; round < 5; round += 1) {
    await page.reload();
    rounds.push((await page.evaluate(FIRST_CONTENT)) as FirstContent);
  }
  const middle = rounds.sort((a, b) => a.ms - b.ms)[2] as FirstContent;
  const bytes = middle.scripts.map((script) => gzipSync(readFileSync(`dist/pages${script}`)).length);
  return [
    {
      name: `${name}: scripts of the first screen`,
      value: bytes.reduce((sum, size) => sum + size, 0) / 1000,
      unit: 'kB',
      aim,
    },
    { name: `${name}: first content`, value: middle.ms, unit: 'ms', aim: 300 },
  ];
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const login = await application.visiblePage('/login');
  const figures = await measurePage('Login window', login, 130);
  await login.getByRole('tab', { name: '账号登录' }).click();
  await login.getByLabel('手机号码').fill(accounts[0]?.phone ?? '');
  await login.getByLabel('密码').fill(accounts[0]?.password ?? '');
  await login.keyboard.press('Enter');
  figures.push(...(await measurePage('Main window', await application.visiblePage('/discover'), 250)));
  await application.close();
  return figures;
}
