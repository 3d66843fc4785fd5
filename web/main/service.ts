import { net } from 'electron';
import { shell } from './shell.ts';

/** The desktop process's own calls to the web service, for what must be said when no page may be there to say it. */
export function postToService(path: string, token: string, limit: number, body?: object): Promise<Response> {
  return net.fetch(shell.settings.SERVICE_BASE_URL + path, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
    signal: AbortSignal.timeout(limit),
  });
}
