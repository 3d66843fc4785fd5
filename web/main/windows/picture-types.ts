// Chromium draws an SVG on the page's own thread and without a limit, so one from another user could freeze the window
// for good. Pictures from the web may only be bitmaps; the pages' own SVGs come from the scheme `app:`.
import { session } from 'electron';
import { lifecycle } from '../shell.ts';

/** Chromium goes by the declared type alone. Each part of a multipart response declares its own. */
const REFUSED = /svg|multipart/i;

export function registerPictureTypes(): void {
  lifecycle.once('ready', () => {
    const pictures = { urls: ['http://*/*', 'https://*/*'], types: ['image' as const] };
    session.defaultSession.webRequest.onHeadersReceived(pictures, ({ responseHeaders = {} }, answer) => {
      const types = Object.entries(responseHeaders).filter(([name]) => name.toLowerCase() === 'content-type');
      answer({ cancel: REFUSED.test(String(types.map(([, values]) => values))) });
    });
  });
}
