// Electron grants every permission by default; restrict that, since our pages render untrusted content.
import { session, type WebContents } from 'electron';
import { lifecycle, shell } from '../shell.ts';
import { isOwnPage } from './routes.ts';

const CAPTURES = ['media', 'display-capture'];
const GRANTED = new Set([...CAPTURES, 'speaker-selection', 'clipboard-sanitized-write', 'fullscreen']);

/** The login window runs a downloaded script, which must neither listen nor watch. */
const mayCapture = (page: WebContents | null) => !page || page !== shell.windows.LoginWindow?.webContents;

const isGranted = (page: WebContents | null, permission: string, frameUrl: string) =>
  GRANTED.has(permission) && isOwnPage(frameUrl) && (mayCapture(page) || !CAPTURES.includes(permission));

export function registerPermissions(): void {
  lifecycle.once('ready', () => {
    session.defaultSession.setPermissionRequestHandler((page, permission, answer, { requestingUrl }) =>
      answer(isGranted(page, permission, requestingUrl)),
    );
    session.defaultSession.setPermissionCheckHandler((page, permission, origin, { requestingUrl }) =>
      isGranted(page, permission, requestingUrl || origin),
    );
  });
}
