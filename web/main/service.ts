import { net } from 'electron';
import { shell } from './shell.ts';
import { sleep } from './sleep.ts';

/** The main process's own requests to the web service, for when no page may be available to send them. */
export async function postToService(path: string, token: string, limit: number, body?: object): Promise<Response> {
  const signal = AbortSignal.timeout(limit);
  const send = (accessToken: string) =>
    net.fetch(shell.settings.SERVICE_BASE_URL + path, {
      method: 'POST',
      headers: { Authorization: `Bearer ${accessToken}`, 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
      signal,
    });
  const response = await send(token);
  const renewed = response.status === 401 && (await Promise.race([renewToken(token), sleep(limit)]));
  return renewed ? send(renewed) : response;
}

/** Only a page can renew an expired token. Undefined if the session has ended, or there is no page. */
async function renewToken(expired: string): Promise<string | undefined> {
  const code = `globalThis.zovoRenewToken?.(${JSON.stringify(expired)})`;
  return shell.windows.MainWindow?.webContents.executeJavaScript(code).catch(() => undefined);
}
