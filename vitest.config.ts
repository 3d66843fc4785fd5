import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));
const electron = {
  alias: {
    electron: path('./standins/electron/electron.ts'),
    '@zovo/audio-capture': path('./standins/audio-capture.ts'),
  },
};

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'pages',
          include: ['ui/**/*.test.{ts,tsx}', 'bridge/**/*.test.ts', 'standins/{service,chat,voice}/**/*.test.ts'],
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
        // The whole application in a real browser: few files, some at a time.
        resolve: electron,
        test: {
          name: 'application',
          include: ['tests/**/*.test.ts'],
          setupFiles: ['tests/helpers/setup.ts'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000, interval: 20 } },
          maxWorkers: 4,
          sequence: { groupOrder: 1 }, // after the other projects, which use a different worker count
        },
      },
    ],
  },
});
