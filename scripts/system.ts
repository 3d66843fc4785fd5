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

interface Need {
  packages: string[];
  present: () => boolean;
  /** What `npm start` can't do without it. The others are for tests. */
  without?: string;
}

export const hasChromium = () => Boolean(process.env.STANDIN_CHROMIUM ?? onPath('chromium'));

const chromium: Need = {
  packages: ['chromium', 'chromium-headless-shell'],
  present: hasChromium,
  without: 'opens no window',
};

const needs: Need[] = [
  chromium,
  {
    packages: ['fonts-noto-cjk', 'fonts-noto-color-emoji'],
    present: () => existsSync('/usr/share/fonts/opentype/noto') && existsSync('/usr/share/fonts/truetype/noto'),
    without: 'may lack Chinese characters',
  },
  { packages: ['gcc', 'libc6-dev'], present: () => Boolean(onPath('gcc')), without: "can't accelerate" },
  { packages: ['openssl'], present: () => Boolean(onPath('openssl')) },
  { packages: ['iproute2'], present: () => Boolean(onPath('ip')) },
];

/** Has everything that is started from here use the Chromium that Playwright downloads. Fails if that can't run. */
async function findDownloadedChromium(): Promise<void> {
  const path = (await import('playwright-core')).chromium.executablePath(); // loaded lazily: it takes half a second
  await run(path, ['--version']);
  process.env.STANDIN_CHROMIUM = path;
}

async function downloadChromium(asRoot: boolean): Promise<void> {
  const args = ['install', '--no-shell', ...(asRoot ? ['--with-deps'] : []), 'chromium'];
  // It tries a silent host five times.
  await runPackage('node_modules/playwright-core', args, { env: { PLAYWRIGHT_DOWNLOAD_CONNECTION_TIMEOUT: '10000' } });
  await findDownloadedChromium().catch(() => {
    throw new StepFailed('it lacks libraries. To install them: npx playwright-core install-deps chromium');
  });
}

/** Installs missing dependencies where possible, and otherwise fails with instructions. */
export async function prepareSystem(wanted = needs): Promise<void> {
  if (process.platform !== 'linux') return;
  if (!hasChromium()) await findDownloadedChromium().catch(() => {});
  let missing = wanted.filter((need) => !need.present());
  if (missing.length === 0) return;

  const asRoot = process.getuid?.() === 0 && Boolean(onPath('apt-get'));
  const apt = (...args: string[]) => run('apt-get', args, { env: { DEBIAN_FRONTEND: 'noninteractive' } });
  const failures: string[] = [];
  const install = (name: string, work: () => Promise<unknown>) =>
    step(`Install ${name}`, work).catch((error) => failures.push(`${name} can't be installed: ${reasonOf(error)}`));

  if (asRoot) await apt('update').catch(() => {}); // one broken source doesn't spoil the others
  // Ubuntu packages Chromium only as a snap, which can't be driven.
  if (missing.includes(chromium) && !(await run('apt-cache', ['show', 'chromium-headless-shell']).catch(() => ''))) {
    missing = missing.filter((need) => need !== chromium);
    await install('Chromium', () => downloadChromium(asRoot));
  }
  const options = ['install', '-y', '--no-install-recommends'];
  if (asRoot) {
    for (const { packages } of missing) await install(packages.join(', '), () => apt(...options, ...packages));
  } else if (missing.length > 0) {
    const packages = missing.flatMap((need) => need.packages);
    const byHand = `sudo apt-get update && sudo apt-get ${[...options, ...packages].join(' ')}`;
    failures.push(`This machine lacks ${packages.join(', ')}. To install them:\n  ${byHand}`);
  }
  if (failures.length > 0) throw new StepFailed(failures.join('\n'));
}

/** Like `prepareSystem`, but only for what `npm start` needs; and it goes on without what can't be installed. */
export async function prepareStart(): Promise<void> {
  const wanted = needs.filter(({ without }) => without);
  await prepareSystem(wanted).catch(({ message }) => {
    const losses = wanted.flatMap(({ present, without }) => (present() ? [] : [without]));
    console.warn(`· ${message}\n  Until then Zovo ${losses.join(' and ')}.`);
  });
}
