// System dependencies that npm doesn't install: a browser for the stand-in windows, fonts for Chinese text,
// tools for certificates, the acceleration library and a closed network.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run, StepFailed, step } from './steps.ts';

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

const needs: Need[] = [
  {
    packages: ['chromium', 'chromium-headless-shell'],
    present: () => Boolean(process.env.STANDIN_CHROMIUM ?? onPath('chromium')),
    without: 'opens no window',
  },
  {
    packages: ['fonts-noto-cjk', 'fonts-noto-color-emoji'],
    present: () => existsSync('/usr/share/fonts/opentype/noto') && existsSync('/usr/share/fonts/truetype/noto'),
    without: 'may lack Chinese characters',
  },
  { packages: ['gcc', 'libc6-dev'], present: () => Boolean(onPath('gcc')), without: "can't accelerate" },
  { packages: ['openssl'], present: () => Boolean(onPath('openssl')) },
  { packages: ['iproute2'], present: () => Boolean(onPath('ip')) },
];

/** Installs missing dependencies where possible, and otherwise fails with one sentence of instructions. */
export async function prepareSystem(wanted = needs): Promise<void> {
  if (process.platform !== 'linux') return;
  const missing = wanted.filter((need) => !need.present()).flatMap((need) => need.packages);
  if (missing.length === 0) return;
  const install = ['install', '-y', '--no-install-recommends', ...missing];
  const byHand = `sudo apt-get update && sudo apt-get ${install.join(' ')}`;
  const instructions = `This machine lacks ${missing.join(', ')}. To install them:\n  ${byHand}`;
  if (process.getuid?.() !== 0 || !onPath('apt-get')) throw new StepFailed(instructions);
  await step(`Install ${missing.join(', ')}`, async () => {
    const env = { DEBIAN_FRONTEND: 'noninteractive' };
    await run('apt-get', ['update'], { env });
    await run('apt-get', install, { env });
  });
}

/** Like `prepareSystem`, but only for what `npm start` needs; and it goes on without what can't be installed. */
export async function prepareStart(): Promise<void> {
  const wanted = needs.filter(({ without }) => without);
  await prepareSystem(wanted).catch(({ message }) => {
    const losses = wanted.flatMap(({ present, without }) => (present() ? [] : [without]));
    console.warn(`· ${message}\n  Until then Zovo ${losses.join(' and ')}.`);
  });
}
