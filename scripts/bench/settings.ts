/*
 * Checks the settings dialog: that its code isn't loaded early, how fast it opens and changes
 * tabs, what the microphone test redraws and whether its capture ends. The steps build on each
 * other within one page. The early count has to come before the first opening, and the round
 * through the tabs ends on the voice tab, where the microphone test is.
 */
import type { Locator } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication } from './application.ts';
import type { Figure } from './figure.ts';
import { countLoadedScripts } from './loaded-scripts.ts';

const TABS = [
  '个人资料',
  '账号设置',
  '隐私设置',
  '游戏管理',
  '屏幕覆盖',
  '通知设置',
  '更新记录',
  '系统设置',
  '语音设置',
];

/** From a click to the frame that shows the tab with this heading. */
const timeToTab = (button: Locator, heading: string) =>
  button.evaluate(async (element: HTMLElement, title) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    const start = performance.now();
    element.click();
    // Waits for a frame before the first check, then moves past that frame's paint with the timer
    // below.
    do await frame();
    while (document.querySelector('[role=dialog] h3')?.textContent !== title);
    await new Promise((resolve) => setTimeout(resolve));
    return performance.now() - start;
  }, heading);

/**
 * Wraps `getUserMedia` so that the tracks it hands out are kept in a global list. The method must
 * be bound, since it fails when called without its `mediaDevices` object. The outer braces keep
 * `capture` out of the global scope.
 */
const WATCH_CAPTURES = `{
  globalThis.tracks = [];
  const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  navigator.mediaDevices.getUserMedia = async (constraints) => {
    const stream = await capture(constraints);
    tracks.push(...stream.getTracks());
    return stream;
  };
}`;

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const page = await application.signIn(accounts[0]);
  const help = page.getByRole('button', { name: '帮助与反馈' });
  await help.waitFor();
  await page.waitForTimeout(2000);
  const early = await countLoadedScripts(page, ['关闭设置']);

  // The first opening includes loading whatever code the dialog still lacks.
  const opening = await timeToTab(help, '帮助反馈');
  await page.waitForTimeout(500);
  const dialog = page.getByRole('dialog', { name: '设置' });
  const tab = (name: string) => dialog.getByRole('navigation').getByRole('button', { name });
  const switches: number[] = [];
  for (const name of TABS) switches.push(await timeToTab(tab(name), name));

  // Has to be in place before the test starts, or its tracks would go unrecorded.
  await page.evaluate(WATCH_CAPTURES);
  await dialog.getByRole('button', { name: '麦克风测试' }).click();
  await page.waitForFunction('tracks.length > 0');
  // Starting re-renders the tab once; count only the changes while the microphone test runs.
  await dialog.locator('[role=img] .bg-accent').first().waitFor({ state: 'attached' });
  const { bars, others } = await dialog.evaluate(async (element) => {
    const changed = { bars: 0, others: 0 };
    new MutationObserver((changes) => {
      // A change counts for the bars if the changed node's parent has the role `img`. One record
      // adds one, so several attributes set on an element count separately.
      for (const { target } of changes) changed[target.parentElement?.role === 'img' ? 'bars' : 'others'] += 1;
    }).observe(element, { subtree: true, childList: true, characterData: true, attributes: true });
    await new Promise((resolve) => setTimeout(resolve, 4000));
    return changed;
  });
  // With a test that isn't running, a count of 0 changes elsewhere would prove nothing.
  if (bars === 0) throw new Error('The level bars never moved.');
  await tab('个人资料').click();
  // A track stays `live` until it is stopped or its source ends, so what remains here is a capture
  // that outlived its tab.
  const open = await page.evaluate<number>('tracks.filter((track) => track.readyState === "live").length');

  await application.close();
  return [
    { name: 'Scripts of the settings loaded before they are opened', value: early, unit: '', aim: 0 },
    { name: 'First opening of the settings', value: opening, unit: 'ms', aim: 150 },
    { name: 'Slowest change of tab', value: Math.max(...switches), unit: 'ms', aim: 50 },
    { name: 'Changes outside the bars during the microphone test', value: others, unit: '', aim: 0 },
    { name: 'Captures left open after leaving the voice tab', value: open, unit: '', aim: 0 },
  ];
}
