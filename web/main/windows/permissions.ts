// Electron grants every permission by default; restrict that, since our pages render untrusted content.
import { session } from 'electron';
import { lifecycle } from '../shell.ts';
import { isOwnPage } from './routes.ts';

const GRANTED = new Set(['media', 'display-capture', 'speaker-selection', 'clipboard-sanitized-write', 'fullscreen']);

const isGranted = (permission: string, frameUrl: string) => GRANTED.has(permission) && isOwnPage(frameUrl);

export function registerPermissions(): void {
  lifecycle.once('ready', () => {
    session.defaultSession.setPermissionRequestHandler((_page, permission, answer, { requestingUrl }) =>
      answer(isGranted(permission, requestingUrl)),
    );
    session.defaultSession.setPermissionCheckHandler((_page, permission, origin, { requestingUrl }) =>
      isGranted(permission, requestingUrl || origin),
    );
  });
}
