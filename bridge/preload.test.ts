/*
 * Checks that the preload script turns the channel table into working page globals, and that the
 * channels' guards accept and refuse the right argument lists. A mocked `electron` collects the
 * exposed objects, delivers events through an emitter and records what is sent or invoked. The
 * script is loaded once for all tests and the mocks aren't reset between them, so assertions on
 * sent messages look at the last call.
 */
import { EventEmitter } from 'node:events';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { type Bridge, IpcChannels } from './channels.ts';

const electron = vi.hoisted(() => ({ page: {} as Record<string, unknown>, invoke: vi.fn(), send: vi.fn() }));
const channels = new EventEmitter();
const page = electron.page as unknown as Bridge;

beforeAll(async () => {
  // Unlike `vi.mock`, `doMock` isn't hoisted, so its factory can use `channels`; it affects only
  // later imports, hence the dynamic import below.
  vi.doMock('electron', () => ({
    contextBridge: {
      exposeInMainWorld(name: string, object: unknown) {
        electron.page[name] = object;
      },
    },
    ipcRenderer: Object.assign(channels, { invoke: electron.invoke, send: electron.send }),
  }));
  await import('./preload.ts');
});

describe('preload script', () => {
  test('unsubscribing removes only that subscription', () => {
    const [first, second] = [vi.fn(), vi.fn()];
    const stop = page.appNavigation.onNavigate(first);
    page.appNavigation.onNavigate(second);
    stop();
    channels.emit('app:navigate', {}, 'discover', 'more');
    expect(first).not.toHaveBeenCalled();
    expect(second.mock.calls).toEqual([['discover']]);
    // The 24 groups of `bridgeObjects` plus `ipc`; adding a group changes this number.
    expect(Object.keys(page)).toHaveLength(25);
  });

  test('methods send the arguments that their channels expect', async () => {
    page.auth.loginSuccess();
    expect(electron.send).toHaveBeenLastCalledWith('auth:login-success', null);
    await page.download.file('http://a/b.png', 'b.png');
    expect(electron.invoke).toHaveBeenLastCalledWith('download:file', { url: 'http://a/b.png', name: 'b.png' });
  });

  test('audio capture throws returned errors, and delivers events until unsubscribed', async () => {
    electron.invoke.mockResolvedValueOnce({ message: '没有权限', stack: '' }).mockResolvedValueOnce({ message: 'x' });
    await expect(page.processAudioCapture.getProcessList()).rejects.toMatchObject({ message: '没有权限' });
    // A `message` without a `stack` is an ordinary answer, so it is returned and not thrown.
    expect(await page.processAudioCapture.checkPermission()).toEqual({ message: 'x' });

    const heard = vi.fn();
    const stop = page.processAudioCapture.on('audio-data', heard);
    // The id is random, so the test reads it from the message that subscribing has just sent.
    const [name, id] = electron.send.mock.lastCall as string[];
    channels.emit(`${name}:${id}`, {}, 'block');
    stop();
    channels.emit(`${name}:${id}`, {}, 'late');
    expect(heard.mock.calls).toEqual([['block']]);
    expect(electron.send).toHaveBeenLastCalledWith('process-audio-capture:off-audio-data', id);
  });
});

describe('channel argument checks', () => {
  test.each([
    [IpcChannels.auth.LOGIN_SUCCESS, [null], true],
    [IpcChannels.auth.LOGIN_SUCCESS, [{ access_token: 'a', refresh_token: 'r' }], false],
    [IpcChannels.acc.GET_NODES, [3], true],
    [IpcChannels.acc.GET_NODES, ['3'], false],
    [IpcChannels.activity.START, [[{ gameId: '1', gameName: 'x', processNames: ['x.exe'] }]], true],
    [IpcChannels.activity.START, [[{ gameId: '1', gameName: 'x', processNames: 'x.exe' }]], false],
    [IpcChannels.window.CLOSE, [], true],
  ])('%o accepts %j: %s', (channel, args, taken) => {
    expect(channel.accepts(args)).toBe(taken);
  });
});
