// System dependencies that npm doesn't install: a browser for the stand-in windows, fonts for Chinese text,
// tools for certificates, the acceleration library and a closed network.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { reasonOf, run, runPackage, StepFailed, step } from './steps.ts';

export const onPath = (name: string): string | undefined =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, name))
    .find(existsSync);

export const hasChromium = () => Boolean(process.env.STANDIN_CHROMIUM ?? onPath('chromium'));

const chromium = { packages: ['chromium', 'chromium-headless-shell'], present: hasChromium };

const needs = [
  chromium,
  {
    packages: ['fonts-noto-cjk', 'fonts-noto-color-emoji'],
    present: () => existsSync('/usr/share/fonts/opentype/noto') && existsSync('/usr/share/fonts/truetype/noto'),
  },
  { packages: ['gcc', 'libc6-dev'], present: () => Boolean(onPath('gcc')) },
  { packages: ['openssl'], present: () => Boolean(onPath('openssl')) },
  { packages: ['iproute2'], present: () => Boolean(onPath('ip')) },
];

/** Has everything that is started from here use the Chromium that Playwright downloads. Fails if that can't run. */
async function findDownloadedChromium(): Promise<void> {
  const path = (await import('playwright-core')).chromium.executablePath(); // loaded lazily: it takes half a second
  await run(path, ['--version']);
  process.env.STANDIN_CHROMIUM = path;
}

async function downloadChromium(isRoot: boolean): Promise<void> {
  const args = ['install', '--no-shell', ...(isRoot ? ['--with-deps'] : []), 'chromium'];
  // It tries a silent host five times.
  await runPackage('node_modules/playwright-core', args, { env: { PLAYWRIGHT_DOWNLOAD_CONNECTION_TIMEOUT: '10000' } });
  await findDownloadedChromium().catch(() => {
    throw new StepFailed('it lacks libraries. To install them: npx playwright-core install-deps chromium');
  });
}

/** Ubuntu packages Chromium only as a snap, which can't be driven. */
const isChromiumPackaged = () => run('apt-cache', ['show', 'chromium-headless-shell']).then(Boolean, () => false);

const installPackages = (names: string[]) =>
  run('apt-get', ['install', '-y', '--no-install-recommends', ...names], {
    env: { DEBIAN_FRONTEND: 'noninteractive' },
  });

/** Installs missing dependencies where possible, and otherwise fails with instructions. */
export async function prepareSystem(): Promise<void> {
  if (process.platform !== 'linux') return;
  if (!hasChromium()) await findDownloadedChromium().catch(() => {});
  const missing = needs.filter((need) => !need.present());
  if (missing.length === 0) return;

  const failures: string[] = [];
  const install = (name: string, work: () => Promise<unknown>) =>
    step(`Install ${name}`, work).catch((error) => failures.push(`${name} can't be installed: ${reasonOf(error)}`));
  const isRoot = process.getuid?.() === 0;
  const leftToUser: string[] = [];

  if (isRoot) await run('apt-get', ['update']).catch(() => {}); // one broken source doesn't spoil the others
  for (const need of missing) {
    const { packages } = need;
    if (need === chromium && !(await isChromiumPackaged())) await install('Chromium', () => downloadChromium(isRoot));
    else if (isRoot) await install(packages.join(', '), () => installPackages(packages));
    else leftToUser.push(...packages);
  }
  if (leftToUser.length > 0) {
    const command = `sudo apt-get update && sudo apt-get install ${leftToUser.join(' ')}`;
    failures.push(`This machine lacks ${leftToUser.join(', ')}. To install them:\n  ${command}`);
  }
  if (failures.length > 0) throw new StepFailed(failures.join('\n'));
}
