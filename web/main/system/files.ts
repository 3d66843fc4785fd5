// File access for the pages, which can't reach the disk themselves.
import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { readFile, rename, rm } from 'node:fs/promises';
import { basename, extname, win32 } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { BrowserWindow, dialog, net } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { PickedImage } from '../../../bridge/payloads.ts';
import { answer } from '../ipc.ts';
import { drawSvg } from './draw-svg.ts';
import { isWebAddress } from './external-links.ts';

/**
 * Only the types that differ from their extension are listed. `b.JPG` becomes `image/jpeg`, while
 * `a.PNG` keeps its own spelling as `image/PNG`.
 */
const IMAGE_TYPES: Record<string, string> = { jpg: 'jpeg', svg: 'svg+xml' };

/** A large file may take any time, as long as data keeps arriving. */
const STALL_LIMIT_MS = 30_000;

/**
 * Resolves to null if the user cancels. Otherwise the whole file is read into memory, and the page
 * learns its name but not its folder.
 */
async function openImage(window: BrowserWindow): Promise<PickedImage | null> {
  const { canceled, filePaths } = await dialog.showOpenDialog(window, {
    title: '选择图片',
    properties: ['openFile'],
    filters: [{ name: '图片', extensions: ['jpg', 'jpeg', 'png', 'gif', 'webp', 'svg'] }],
  });
  const [path] = filePaths;
  if (canceled || !path) return null;
  const extension = extname(path).slice(1);
  const type = IMAGE_TYPES[extension.toLowerCase()] ?? extension;
  return { dataUrl: `data:image/${type};base64,${await readFile(path, 'base64')}`, name: basename(path) };
}

/**
 * One signal covers both the request and the stream, and the clock starts before the request, so a
 * server that never answers counts as stalled too.
 */
async function download(url: string, path: string): Promise<void> {
  const stalled = new AbortController();
  const { signal } = stalled;
  const watchdog = setTimeout(() => stalled.abort(new Error('下载超时')), STALL_LIMIT_MS);
  // Write a temporary file and rename it, so that a failed download leaves the user's file intact.
  const part = `${path}.${randomUUID()}.part`;
  try {
    const { ok, status, body } = await net.fetch(url, { credentials: 'omit', signal });
    if (!ok || !body) throw new Error(`下载失败: ${status}`);
    // Each chunk restarts the 30 s; without this they would limit the whole download. The listener
    // also sets the stream flowing, so the pipeline must be attached without an `await` in
    // between, or chunks would be lost.
    const source = Readable.fromWeb(body as ReadableStream).on('data', () => watchdog.refresh());
    // This resolves only after everything is written, so the rename never publishes half a file.
    await pipeline(source, createWriteStream(part), { signal });
    await rename(part, path);
  } catch (error) {
    // If the request itself failed, there is no partial file yet. `force` accepts that, so the
    // original error is the one that is thrown.
    await rm(part, { force: true });
    throw error;
  } finally {
    clearTimeout(watchdog);
  }
}

export function registerFiles(): void {
  answer(IpcChannels.dialog.OPEN_IMAGE, ({ sender }) => {
    const window = BrowserWindow.fromWebContents(sender);
    return window ? openImage(window) : null;
  });
  answer(IpcChannels.pictures.DRAW_SVG, (_event, source) => drawSvg(source));
  answer(IpcChannels.download.FILE, async (_event, { url, name }) => {
    const window = BrowserWindow.getFocusedWindow();
    if (!window) return;
    // The address is checked before the user is asked for a place to save.
    if (!isWebAddress(url)) throw new Error(`无效的下载地址: ${url}`);
    // The sender's file name may contain a path.
    const defaultPath = win32.basename(name) || 'download';
    const { canceled, filePath } = await dialog.showSaveDialog(window, { defaultPath });
    if (!canceled && filePath) await download(url, filePath);
  });
}
