import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, describe, expect, test, vi } from 'vitest';
import { accelerationEnvironment } from '../scripts/acceleration.ts';
import { named } from '../standins/service/rules/people.ts';

const localData = mkdtempSync(join(tmpdir(), 'accelerator-'));
Object.assign(process.env, accelerationEnvironment(), { LOCALAPPDATA: localData });
// The desktop process reads the environment when it is loaded.
const { startZovo } = await import('./helpers/zovo.ts');
const { stopAndDisposeAccelerator } = await import('../web/main/acceleration/accelerator.ts');
const { AccHelperClient } = await import('../web/main/acceleration/client.ts');

const zovo = await startZovo();
let page: Page;
afterAll(async () => {
  await stopAndDisposeAccelerator();
  await zovo.close();
  rmSync(localData, { recursive: true });
});

const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
const stopButton = () => page.getByRole('button', { name: /^\d\d:\d\d:\d\d$/ });

describe('the accelerator screen', () => {
  test('starts, restores the run after navigating away, switches node and stops', async () => {
    page = await zovo.signIn();
    await press('加速器');
    // The lobby has a button of the same name.
    await page.getByRole('timer').waitFor();
    await press('永劫无间');
    await press('开始加速');
    await page.getByText('加速中...').waitFor();
    await stopButton().waitFor();
    await page.getByText(/^\d+ms$/).waitFor();

    await page.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
    await page.getByRole('list', { name: '频道' }).waitFor();
    await press('加速器');
    await stopButton().waitFor();
    await page.getByRole('heading', { name: '永劫无间' }).waitFor();

    await press('切换区域和节点');
    await page.getByRole('tab', { name: '选择节点' }).click();
    await page.getByText('上海 01').waitFor();
    await page.getByRole('tab', { name: '选择区服' }).click();
    await press('东南亚服');
    await page.getByRole('tab', { name: '选择节点' }).click();
    await press('加载更多');
    await press(/^广州 02/);
    await press('一键加速');
    await page.getByText('加速中...').waitFor();
    await stopButton().click();
    expect(await page.getByRole('main').innerText()).toMatch(/东南亚服[\s\S]*广州 02/);
    await press('停止加速');
    await page.getByRole('button', { name: '开始加速' }).waitFor();
    expect(await page.evaluate('accelerator.getStatus()')).toBe('idle');
  });

  test('a reload during a start, from another page, ends the session that the service has opened for it', async () => {
    const token = await page.evaluate('localStorage.zovo_access_token');
    const openSession = async () => {
      const headers = { authorization: `Bearer ${token}` };
      const answer = await fetch(`${zovo.service.url}/api/accelerator/remain`, { headers });
      return (await answer.json()).data.current_session;
    };
    // As while the user is asked for administrator rights.
    const asking = vi.spyOn(AccHelperClient.prototype, 'init').mockReturnValue(new Promise(() => {}));
    await press('开始加速');
    await expect.poll(openSession).not.toBe('');
    await page.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
    await page.getByRole('list', { name: '频道' }).waitFor();
    await page.reload();
    await expect.poll(openSession).toBe('');
    asking.mockRestore();
    await press('加速器');
    await page.getByRole('timer').waitFor();
  });

  test('asks for more time when none is left, and starts after a code is redeemed', async () => {
    named(zovo.service.world, '夜航船').accelerator_seconds = 0;
    await press('开始加速');
    await press('知道了');
    await press('兑换 CDK');
    const field = page.getByLabel('活动兑换码');
    await field.fill('wrong');
    await field.press('Enter');
    await page.getByText('兑换码不存在或已过期').waitFor();
    expect(await field.inputValue()).toBe('WRONG');
    await field.fill(' zovo2026 ');
    await page.getByRole('button', { name: '确认兑换' }).dblclick();
    await press('完成');
    await page.getByRole('timer', { name: '剩余时长 10小时0分钟' }).waitFor();
    await press('开始加速');
    await stopButton().waitFor();
  });

  test('shows time bought during a run in the energy station opened from the rail', async () => {
    await press('能量补给站');
    await page.getByRole('dialog').waitFor();
    named(zovo.service.world, '夜航船').accelerator_seconds = 20.5 * 3600;
    await page.keyboard.press('Escape');
    await page.getByRole('timer', { name: /^剩余时长 20小时/ }).waitFor();
  });
});
