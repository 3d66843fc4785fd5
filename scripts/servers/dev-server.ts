// Serves the pages from source, together with the stand-in service.
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';
import { localSettings, settingsScript } from '../../bridge/settings.ts';
import { bundleScript } from '../bundle-script.mjs';
import { freePort } from './processes.ts';
import { runningScript } from './running.ts';
import { startServiceProcess } from './service-process.ts';

export interface DevAddresses {
  pages: string;
  service: string;
}

interface DevServer extends DevAddresses {
  close(): Promise<void>;
}

/** The addresses of this working tree's `npm run dev`, if one runs. */
export const runningDevServer = () => runningScript<DevAddresses>('dev');

const serveSettings = (service: string): Plugin => ({
  name: 'settings',
  configureServer({ middlewares }) {
    middlewares.use('/settings.js', (_request, response) => {
      response.writeHead(200, { 'content-type': 'text/javascript' }).end(settingsScript(localSettings(service)));
    });
  },
});

/** Runs the service on a fixed port. `restart` rebuilds it with fresh state, so all users must sign in again. */
async function startService(url: string, quiet: boolean) {
  const bundle = () => bundleScript('standins/service/main.ts');
  let child = await startServiceProcess(await bundle(), url, quiet);
  const stop = async () => {
    if (child.kill()) await once(child, 'exit');
  };
  const restart = async () => {
    const file = await bundle();
    await stop();
    child = await startServiceProcess(file, url, true);
    console.log('The stand-in service has started again.');
  };
  return { stop, restart };
}

/** With `watches` the server reloads on every edit; without, it has its own cache, so that several can run at once. */
export async function startDevServer({ watches }: { watches: boolean }): Promise<DevServer> {
  const serviceUrl = `http://127.0.0.1:${await freePort()}`;
  const cacheDir = resolve('node_modules/.cache', watches ? 'vite' : `vite-${process.pid}`);
  if (!watches) process.on('exit', () => rmSync(cacheDir, { recursive: true, force: true }));
  const startPages = async () => {
    const { createServer } = await import('vite');
    const port = await freePort(watches ? 4800 : 0);
    const server = await createServer({
      configFile: 'vite.config.ts',
      mode: 'standins',
      cacheDir,
      logLevel: 'warn',
      clearScreen: false,
      plugins: [serveSettings(serviceUrl)],
      server: { host: '127.0.0.1', port, forwardConsole: false, ...(!watches && { watch: null }) },
    });
    return server.listen();
  };
  const [service, vite] = await Promise.all([startService(serviceUrl, !watches), startPages()]);

  let restarting = Promise.resolve();
  let timer: NodeJS.Timeout | undefined;
  vite.watcher.add(resolve('standins')).on('change', (file) => {
    if (!file.startsWith(resolve('standins')) || file.endsWith('.test.ts')) return;
    clearTimeout(timer);
    timer = setTimeout(() => (restarting = restarting.then(service.restart).catch(console.error)), 200);
  });

  return {
    pages: new URL(vite.resolvedUrls?.local[0] as string).origin,
    service: serviceUrl,
    close: async () => void (await Promise.all([vite.close(), service.stop()])),
  };
}
