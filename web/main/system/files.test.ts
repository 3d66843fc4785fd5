/*
 * Runs the file and link handlers against a local HTTP server, a temporary folder and a fake
 * Electron. A dialog's answer is queued before the page's message is sent, and the calls to
 * Electron are read back from `standin.calls`. The tests share one window, and the downloads share
 * one target file.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { BrowserWindow, standin } from '../../../standins/electron/electron.ts';
import { registerExternalLinks } from './external-links.ts';
import { registerFiles } from './files.ts';

const folder = mkdtempSync(join(tmpdir(), 'files-'));
const kept = join(folder, 'kept.png');
const server = createServer((request, response) => {
  // Announces 100 bytes, sends four and then stays silent with the connection open.
  if (request.url === '/stalled') return void response.writeHead(200, { 'content-length': 100 }).write('half');
  if (request.url === '/missing') response.writeHead(404);
  if (request.url === '/broken') {
    response.writeHead(200, { 'content-length': 100 });
    // The connection is cut only after the four bytes are written, so the download breaks off
    // midway instead of failing at its start.
    response.write('half', () => response.destroy());
  } else response.end('new');
});
let window: BrowserWindow;
let origin: string;

beforeAll(async () => {
  standin.settings.pages = false;
  vi.spyOn(console, 'warn').mockReturnValue();
  // Port 0 lets the system pick a free port, so the origin is known only after this.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  registerFiles();
  registerExternalLinks();
  window = new BrowserWindow();
  await window.loadURL('app://./chat');
});
afterAll(() => {
  server.close();
  rmSync(folder, { recursive: true });
});

/** Under Wine, Node makes no TCP connections. */
const withNetwork = test.skipIf(process.platform === 'win32' && 'WINEPREFIX' in process.env);

/**
 * The answer must be queued first, because the handler opens the dialog while it deals with the
 * message. The suggested name contains a path, of which only `kept.png` may reach the dialog.
 */
async function save(path: string) {
  standin.dialogAnswers.push({ canceled: false, filePath: kept });
  await window.webContents.hear('download:file', { url: origin + path, name: '..\\Startup/kept.png' });
}

describe('files and external links', () => {
  withNetwork('only a complete download replaces the file that the user chose', async () => {
    writeFileSync(kept, 'old');
    await expect(save('/missing')).rejects.toThrow('404');
    await expect(save('/broken')).rejects.toThrow();
    // Listing the whole folder also proves that no partial file is left behind.
    expect([readFileSync(kept, 'utf8'), readdirSync(folder)]).toEqual(['old', ['kept.png']]);
    await save('/');
    expect([readFileSync(kept, 'utf8'), readdirSync(folder)]).toEqual(['new', ['kept.png']]);
    expect(standin.calls.at(-1)).toEqual(['dialog.showSaveDialog', window, { defaultPath: 'kept.png' }]);
  });

  withNetwork('a download fails after 30 s without data and leaves no partial file', async () => {
    // Only the timeout functions are faked: the stall limit can then pass at once, while network
    // and disk work for real.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const partialFiles = () => readdirSync(folder).filter((name) => name.endsWith('.part'));
    // The expectation is attached before the clock moves, so the rejection is already handled when
    // it comes.
    const failure = expect(save('/stalled')).rejects.toThrow();
    // Once `half` is on the disk, the request has succeeded and the stream is waiting for data
    // that won't come.
    await vi.waitFor(() =>
      expect(partialFiles().map((name) => readFileSync(join(folder, name), 'utf8'))).toEqual(['half']),
    );
    vi.advanceTimersByTime(30_000);
    await failure;
    expect(partialFiles()).toEqual([]);
  });

  test.each([
    ['a.PNG', 'data:image/PNG;base64,aGk='],
    ['b.JPG', 'data:image/jpeg;base64,aGk='],
    ['c.svg', 'data:image/svg+xml;base64,aGk='],
  ])('the picture %s is returned as %s', async (name, dataUrl) => {
    const path = join(folder, name);
    // `hi` is `aGk=` in base64. The type comes from the extension alone, so the content needn't be
    // a picture.
    writeFileSync(path, 'hi');
    standin.dialogAnswers.push({ canceled: false, filePaths: [path] });
    expect(await window.webContents.hear('dialog:openImage')).toEqual({ dataUrl, name });
  });

  test('only http and https links open in the browser', () => {
    // Calls from earlier tests are dropped, so that the whole list can be compared below.
    standin.calls.length = 0;
    const links = [
      ' https://a.example/?q=1 ',
      'mailto:a@b.example',
      'FILE:///c:/x.exe',
      'steam://run/1',
      'a.example',
      7,
      '',
    ];
    for (const link of links) window.webContents.hear('open-external', link);
    expect(standin.calls).toEqual([['shell.openExternal', 'https://a.example/?q=1']]);
  });
});
