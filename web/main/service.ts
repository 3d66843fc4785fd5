import { net } from 'electron';
import { shell } from './shell.ts';
import { sleep } from './sleep.ts';

/** The main process's own requests to the web service, for when no page may be available to send them. */
export async function postToService(path: string, token: string, limit: number, body?: object): Promise<Response> {
  const send = (accessToken: string) =>
    net.fetch(shell.settings.SERVICE_BASE_URL + path, {
      method: 'POST',
      headers: { Authorization: `Bearer ${accessToken}`, 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
      signal: AbortSignal.timeout(limit),
    });
  const response = await send(token);
  const renewed = response.status === 401 && (await renewToken(token, limit));
  return renewed ? send(renewed) : response;
}

/** Only a page can renew an expired token. Undefined if the session has ended, or no page answers. */
async function renewToken(expired: string, limit: number): Promise<string | undefined> {
  const renewed = shell.windows.MainWindow?.webContents.executeJavaScript(
    `globalThis.zovoRenewToken?.(${JSON.stringify(expired)})`,
  );
  return Promise.race([renewed, sleep(limit)]).catch(() => undefined);
}
