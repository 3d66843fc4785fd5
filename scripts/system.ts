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

const needs = [
  {
    packages: ['chromium', 'chromium-headless-shell'],
    present: () => Boolean(process.env.STANDIN_CHROMIUM ?? onPath('chromium')),
  },
  {
    packages: ['fonts-noto-cjk', 'fonts-noto-color-emoji'],
    present: () => existsSync('/usr/share/fonts/opentype/noto') && existsSync('/usr/share/fonts/truetype/noto'),
  },
  { packages: ['openssl'], present: () => Boolean(onPath('openssl')) },
  { packages: ['gcc', 'libc6-dev'], present: () => Boolean(onPath('gcc')) },
  { packages: ['iproute2'], present: () => Boolean(onPath('ip')) },
];

/** Installs missing dependencies where possible, and otherwise prints one sentence of instructions. */
export async function prepareSystem(): Promise<void> {
  if (process.platform !== 'linux') return;
  const missing = needs.filter((need) => !need.present()).flatMap((need) => need.packages);
  if (missing.length === 0) return;
  const install = ['install', '-y', '--no-install-recommends', ...missing];
  const byHand = `sudo apt-get update && sudo apt-get ${install.join(' ')}`;
  if (process.getuid?.() !== 0 || !onPath('apt-get')) {
    throw new StepFailed(`This machine lacks ${missing.join(', ')}. Run first:\n  ${byHand}`);
  }
  await step(`Install ${missing.join(', ')}`, async () => {
    const env = { DEBIAN_FRONTEND: 'noninteractive' };
    await run('apt-get', ['update'], { env });
    await run('apt-get', install, { env });
  });
}
