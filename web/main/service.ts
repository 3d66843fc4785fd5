import { net } from 'electron';
import { shell } from './shell.ts';
import { sleep } from './sleep.ts';

/** The main process's own requests to the web service, for when no page may be available to send them. */
export function postToService(path: string, token: string, limit: number, body?: object): Promise<Response> {
  const signal = AbortSignal.timeout(limit);
  const send = (accessToken: string) =>
    net.fetch(shell.settings.SERVICE_BASE_URL + path, {
      method: 'POST',
      headers: { Authorization: `Bearer ${accessToken}`, 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
      signal,
    });
  const answer = async () => {
    const response = await send(token);
    const renewed = response.status === 401 && (await renewToken(token));
    return renewed ? send(renewed) : response;
  };
  // While the page still renews the token, the service hasn't refused anything.
  const late = sleep(limit).then(() => {
    throw new Error(`${limit} ms 内没有应答`);
  });
  return Promise.race([answer(), late]);
}

/** Only a page can renew an expired token. Undefined if the session has ended, or there is no page; rejects in an outage. */
async function renewToken(expired: string): Promise<string | undefined> {
  const code = `globalThis.zovoRenewToken?.(${JSON.stringify(expired)})`;
  return shell.windows.MainWindow?.webContents.executeJavaScript(code);
}
