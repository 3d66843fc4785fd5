import { defineConfig } from 'rolldown';

// 'electron' stays external: it is provided by Electron itself, or by standins/electron on other machines.
const node = {
  platform: 'node' as const,
  external: ['electron', 'electron-updater', 'koffi', 'playwright-core', 'sharp', 'vite', 'rolldown', /^@rolldown\//],
};

/** One self-contained file each: installed, they run outside the asar archive, without a package.json. */
const workers = ['activity-proc-worker', 'smtc-worker'].map((name) => ({
  ...node,
  input: `web/main/activity/${name}.ts`,
  output: { file: `dist/workers/${name}.cjs`, format: 'cjs' as const },
}));

export default defineConfig([
  ...workers,
  {
    ...node,
    // By its fixed name, a stand-in can take the place of the second one.
    input: { main: 'web/main/main.ts', 'windows-capture': 'web/main/audio-capture/windows-capture.ts' },
    output: { dir: 'dist', format: 'esm', sourcemap: true, chunkFileNames: 'main-[name].js' },
  },
  {
    ...node,
    input: 'web/main/audio-capture/audio-sessions-worker.ts',
    output: { file: 'dist/audio-sessions-worker.cjs', format: 'cjs' },
  },
  {
    ...node,
    input: 'bridge/preload.ts',
    output: { file: 'dist/preload.cjs', format: 'cjs', sourcemap: 'inline' },
  },
  {
    ...node,
    input: {
      register: 'standins/electron/register.ts',
      electron: 'standins/electron/electron.ts',
      'audio-capture': 'standins/audio-capture.ts',
      service: 'standins/service/main.ts',
    },
    output: { dir: 'dist-standins', format: 'esm', sourcemap: true },
  },
]);
