// An update with the real client, from a feed on this computer to the running new version.
import { createHash } from 'node:crypto';
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import electronUpdater from 'electron-updater';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { app } from '../standins/electron/electron.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

const folder = mkdtempSync(join(tmpdir(), 'update-'));
const started = join(folder, 'started');
const version = Buffer.from(`#!/bin/sh\ntouch '${started}'\n${'#'.repeat(100_000)}\n`);
const sha512 = createHash('sha512').update(version).digest('base64');

let served = version.subarray(1); // a corrupted download
let release = () => {};
const feed = createServer((request, response) => {
  if (request.url?.startsWith('/latest-linux.yml')) {
    response.end(`version: 9.8.7\nreleaseNotes: 更快了\nfiles: [{ url: Zovo.AppImage, sha512: "${sha512}" }]`);
    return;
  }
  response.writeHead(200, { 'content-length': served.length });
  let sent = 50_000;
  response.write(served.subarray(0, sent));
  // The client reports progress at most once a second, and only when data arrives.
  const trickle = setInterval(() => response.write(served.subarray(sent, ++sent)), 100);
  release = () => {
    clearInterval(trickle);
    response.end(served.subarray(sent));
  };
});

let zovo: Zovo;
beforeAll(async () => {
  await new Promise<void>((resolve) => feed.listen(0, '127.0.0.1', resolve));
  const config = join(folder, 'app-update.yml');
  writeFileSync(config, `provider: generic\nurl: http://127.0.0.1:${(feed.address() as AddressInfo).port}`);
  Object.assign(electronUpdater.autoUpdater, {
    forceDevUpdateConfig: true,
    disableDifferentialDownload: true,
    updateConfigPath: config,
  });
  process.env.XDG_CACHE_HOME = folder;
  process.env.APPIMAGE = join(folder, 'current');
  writeFileSync(process.env.APPIMAGE, 'the running version');
  zovo = await startZovo();
});
afterAll(async () => {
  await zovo.close();
  feed.close();
  rmSync(folder, { recursive: true, maxRetries: 10 });
});

test('a new version is found, downloaded, verified and started, and a damaged one is not', async () => {
  const page = await zovo.page('UpdaterWindow');
  const login = await zovo.window('LoginWindow');
  const progress = page.getByRole('progressbar', { name: '更新下载进度' });
  const reach = (percent: string) => expect.poll(() => progress.getAttribute('aria-valuenow')).toBe(percent);
  await page.getByText('9.8.7').waitFor();
  await page.getByText('更快了').waitFor();
  await reach('50');
  expect(login.isVisible()).toBe(false);
  release();
  await page.getByText('sha512 checksum mismatch').waitFor();

  served = version;
  await page.getByRole('button', { name: '重试' }).click();
  await reach('50');
  release();
  expect(await app.exited).toBe(0);
  await expect.poll(() => existsSync(started)).toBe(true);
});
