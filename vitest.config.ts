import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { onPath } from './scripts/system.ts';
import { LongFilesFirst } from './tests/helpers/long-files-first.ts';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));
const electron = {
  alias: {
    electron: path('./standins/electron/electron.ts'),
    './windows-capture.ts': path('./standins/audio-capture.ts'),
  },
};

/** The headless shell is Chromium without its own windows: it starts sooner and takes less processor time. */
const chromium = process.env.STANDIN_CHROMIUM ?? onPath('chromium-headless-shell');

export default defineConfig({
  test: {
    silent: 'passed-only',
    // All projects share the workers. They are queued by name, so the short unit tests fill the gaps at the end.
    // Two cores get one worker: with two browser tests at once, calls over the real voice SDK would break off.
    maxWorkers: '70%',
    sequence: { sequencer: LongFilesFirst },
    projects: [
      {
        test: {
          name: 'pages',
          include: ['ui/**/*.test.{ts,tsx}', 'bridge/**/*.test.ts', 'standins/{service,chat,voice}/**/*.test.ts'],
          pool: 'vmForks', // a fresh context for each file, without a new process that loads the DOM library again
          testTimeout: 20_000,
        },
      },
      {
        resolve: electron,
        test: {
          name: 'desktop',
          include: ['web/**/*.test.ts', 'helper/**/*.test.ts', 'standins/electron/**/*.test.ts', 'scripts/*.test.ts'],
          setupFiles: ['tests/helpers/setup.ts'],
          testTimeout: 20_000, // on a busy machine the first test's imports are slow
        },
      },
      {
        // The whole application in a real browser. A file keeps one to two cores busy.
        resolve: electron,
        test: {
          name: 'application',
          include: ['tests/**/*.test.ts'],
          setupFiles: ['tests/helpers/setup.ts'],
          // Enough for a machine whose cores are all busy with other work.
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 30_000, interval: 20 } },
          env: chromium ? { STANDIN_CHROMIUM: chromium } : {},
        },
      },
    ],
  },
});
