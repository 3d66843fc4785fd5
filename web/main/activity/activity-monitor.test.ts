import { fork } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { app, type BrowserWindow, ipcMain } from 'electron';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { IpcChannels, type Send } from '../../../bridge/channels.ts';
import { lifecycle, shell } from '../shell.ts';
import { registerActivityMonitor } from './activity-monitor.ts';
import type { WorkerDetectRequest } from './worker.ts';

vi.mock('node:child_process', async (original) => ({ ...(await original<object>()), fork: vi.fn() }));

type Kind = 'proc' | 'smtc';
/** The mock workers' results; a 'mute' worker never responds. */
let finds: Record<Kind, object | undefined | 'mute'>;
let starts = true;
const running: string[] = [];
const asked: string[] = [];

class FakeWorker extends EventEmitter {
  readonly #kind: Kind;
  constructor(script: string) {
    super();
    this.#kind = script.includes('smtc') ? 'smtc' : 'proc';
    running.push(this.#kind);
    if (starts) setTimeout(() => this.emit('message', { type: 'ready' }), 100);
  }
  send(message: WorkerDetectRequest | 'exit') {
    if (message === 'exit') return;
    asked.push([this.#kind, ...(message.processNames ?? [])].join(' '));
    const data = finds[this.#kind];
    const answer = { type: 'result', requestId: message.requestId, data };
    if (data !== 'mute') setTimeout(() => this.emit('message', answer), 100);
  }
  kill() {
    running.splice(running.indexOf(this.#kind), 1);
    setTimeout(() => this.emit('exit', null), 1);
  }
}
vi.mocked(fork).mockImplementation(((script: string) => new FakeWorker(script)) as unknown as typeof fork);

const say = ({ name }: Send<unknown[]>, ...args: unknown[]) =>
  ipcMain.emit(name, { senderFrame: { url: 'app://./discover' } }, ...args);
const later = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const reported = vi.fn();
const { START, STOP, DETECTED } = IpcChannels.activity;
const GAMES = [
  { gameId: '1', gameName: '星海', icon: 'sea.png', processNames: ['Sea.exe', 'SeaLauncher.exe'] },
  { gameId: '2', gameName: '潮汐', icon: null, processNames: ['Tides.exe'] },
];
const sea = { type: 'playing', name: '星海', icon: 'sea.png' };

shell.isWindows = true;
shell.windows.MainWindow = { isDestroyed: () => false, webContents: { send: reported } } as unknown as BrowserWindow;
registerActivityMonitor();

beforeEach(() => {
  vi.useFakeTimers();
  for (const output of ['log', 'warn'] as const) vi.spyOn(console, output).mockReturnValue();
  finds = { proc: undefined, smtc: undefined };
  starts = true;
  asked.length = 0;
  reported.mockClear();
  return () => {
    say(STOP);
    vi.useRealTimers();
  };
});
const reports = () => reported.mock.calls.splice(0).map(([channel, activity]) => channel === DETECTED.name && activity);

describe('activity monitor', () => {
  test('reports the game, or else the music, and only when it changes', async () => {
    finds = { proc: { name: 'sea.exe' }, smtc: { title: '晴天', artist: '' } };
    say(START, GAMES);
    await later(60_500);
    expect(reports()).toEqual([sea]);
    expect(asked.splice(0)).toEqual(Array(3).fill('proc sea.exe sealauncher.exe tides.exe'));
    finds.proc = { name: 'Tides.exe' }; // different case than requested
    await later(60_000);
    expect(reports()).toEqual([{ type: 'listening', name: '晴天' }]);
    finds.smtc = undefined;
    await later(60_000);
    expect(reports()).toEqual([null]);
    say(START, []); // another window: the last activity is sent again
    await later(500);
    expect(reports()).toEqual([null]);
    expect(running).toEqual(['smtc']);
  });

  test('a scan superseded by a restart neither reports nor starts anything', async () => {
    finds.proc = 'mute';
    say(START, GAMES);
    await later(1000);
    finds.proc = { name: 'sea.exe' };
    say(START, GAMES);
    say(START, GAMES);
    await later(29_000);
    expect(reports()).toEqual([sea]);
    expect(running).toEqual(['proc']);
    expect(asked).toHaveLength(2);
    finds.proc = 'mute';
    await later(1500);
    say(STOP);
    await later(60_000);
    expect([reports(), running]).toEqual([[], []]);
  });

  test.each([
    ['that doesn’t start', 3000, false],
    ['that doesn’t respond', 5100, true],
  ])('a worker %s is ended, and replaced at the next scan', async (_case, limit, comesUp) => {
    starts = comesUp;
    finds.proc = 'mute';
    say(START, GAMES);
    await later(limit - 10);
    expect(running).toEqual(['proc']);
    await later(20);
    expect(running).toEqual(['smtc']);
    starts = true;
    finds.proc = { name: 'tides.exe' };
    await later(30_000);
    expect(reports().at(-1)).toEqual({ type: 'playing', name: '潮汐' });
  });

  test('pauses while the computer sleeps, and ends its workers on sign-out and quit', async () => {
    say(START, GAMES);
    await later(1000);
    lifecycle.emit('suspend');
    finds.proc = { name: 'sea.exe' };
    await later(90_000);
    expect(reports()).toEqual([null]);
    lifecycle.emit('resume');
    lifecycle.emit('resume');
    await later(1000);
    expect(reports()).toEqual([sea]);
    for (const end of [() => lifecycle.emit('main-closed'), () => app.emit('will-quit')]) {
      say(START, GAMES);
      await later(10);
      expect(running).not.toEqual([]);
      end();
      expect(running).toEqual([]);
    }
  });

  test('music is still reported when the process worker cannot be started', async () => {
    const logged = vi.spyOn(console, 'error').mockReturnValue();
    const refusal = new Error('spawn EPERM');
    vi.mocked(fork).mockImplementationOnce(() => {
      throw refusal;
    });
    finds.smtc = { title: '晴天' };
    say(START, GAMES);
    await later(500);
    expect(reports()).toEqual([{ type: 'listening', name: '晴天' }]);
    expect(logged).toHaveBeenCalledWith('[ActivityMonitor] scanProcesses 异常:', refusal);
  });
});
