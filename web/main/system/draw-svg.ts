// Chromium draws an SVG on the page's own thread and without a limit. One from the user's disk may come from anybody, so
// a process of its own draws it, which can be ended.
import { BrowserWindow, session, type WebContents } from 'electron';
import { sleep } from '../sleep.ts';

const PARTITION = 'svg';
const LIMIT_MS = 5000;
/** An SVG has no resolution: this is enough for every picture that users upload. */
const LONGEST_SIDE = 2048;

const DRAW = `(source) => new Promise((resolve, reject) => {
  const image = new Image();
  image.onerror = () => reject(new Error('Not a picture'));
  image.onload = () => {
    const scale = ${LONGEST_SIDE} / Math.max(image.naturalWidth, image.naturalHeight);
    const canvas = document.createElement('canvas');
    canvas.width = image.naturalWidth * scale;
    canvas.height = image.naturalHeight * scale;
    if (!canvas.width || !canvas.height) return reject(new Error('The picture has no size'));
    // In memory, not in the GPU process, which all windows share.
    const pen = canvas.getContext('2d', { willReadFrequently: true });
    pen.drawImage(image, 0, 0, canvas.width, canvas.height);
    resolve(canvas.toDataURL());
  };
  image.src = source;
})`;

/** The end of its process is no reason to quit. */
export const isDrawing = (page: WebContents): boolean => page.session === session.fromPartition(PARTITION);

/** The data URL of a PNG; rejects if the SVG can't be drawn in time. */
export async function drawSvg(source: string): Promise<string> {
  const webPreferences = { partition: PARTITION, nodeIntegration: false, contextIsolation: true, sandbox: true };
  const window = new BrowserWindow({ show: false, webPreferences });
  try {
    const drawn = window
      .loadURL('about:blank')
      .then(() => window.webContents.executeJavaScript(`(${DRAW})(${JSON.stringify(source)})`));
    const late = sleep(LIMIT_MS).then(() => Promise.reject(new Error('图片过于复杂')));
    return await Promise.race([drawn, late]);
  } finally {
    if (!window.isDestroyed()) window.destroy();
  }
}
