import { net } from 'electron';
import { shell } from './shell.ts';

/** The main process's own requests to the web service, for when no page may be available to send them. */
export function postToService(path: string, token: string, limit: number, body?: object): Promise<Response> {
  return net.fetch(shell.settings.SERVICE_BASE_URL + path, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
    signal: AbortSignal.timeout(limit),
  });
}
