import os from 'node:os';
import { join } from 'node:path';
import { app } from 'electron';
import { builtFile, shell } from '../shell.ts';
import type { AudioCapture } from './audio-capture.ts';
import { CAPTURE_PROGRAM, CaptureProgram } from './capture-program.ts';

/** The first build of Windows 10 that can capture one process's audio. Some later ones refuse at the start. */
const FIRST_BUILD = 19_041;
const LIST_LIMIT_MS = 5000;

/** Installed, it lies outside the asar archive, from which Windows can't start a program. */
const program = new CaptureProgram(
  join(app.isPackaged ? process.resourcesPath : join(app.getAppPath(), 'node_modules'), CAPTURE_PROGRAM),
);

export default {
  isPlatformSupported: () => shell.isWindows && Number(os.release().split('.')[2]) >= FIRST_BUILD,
  checkPermission: () => ({ status: 'authorized' }),
  requestPermission: () => ({ status: 'authorized' }),
  async getProcessList() {
    const env = { ...process.env, ELECTRON_RUN_AS_NODE: '1' };
    const worker = builtFile('audio-sessions-worker.cjs');
    const programs = JSON.parse(await shell.runTool(process.execPath, [worker], LIST_LIMIT_MS, env));
    const own = new Set(app.getAppMetrics().map(({ pid }) => pid));
    return programs.filter(({ pid }: { pid: number }) => !own.has(pid));
  },
  startCapture: (pid, onSound) => program.start(pid, onSound),
  stopCapture: () => program.stop(),
  isCapturing: () => program.isRunning,
} satisfies AudioCapture;
