// Builds Zovo, serves its pages at a URL for any browser, and opens its window.
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { localSettings, readSettings, type Settings } from '../bridge/settings.ts';
import { build } from './builds.ts';
import { openWindow } from './open-window.ts';
import { isStandIn } from './package-obstacles.ts';
import { holdPort } from './servers/processes.ts';
import { recordScript, runningScript } from './servers/running.ts';
import { startServiceProcess } from './servers/service-process.ts';
import { realService } from './settings.ts';
import { fail, reasonOf, step } from './steps.ts';

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webp': 'image/webp',
};

const USUAL_PORT = 4800;

/** Serves the built pages to any browser, with index.html as the fallback for routes. Resolves to the port. */
function servePages(): Promise<number> {
  const server = createServer((request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost');
    // `/assets/app.js` is looked up as `dist/pages/assets/app.js`.
    const named = join('dist/pages', pathname); // the URL has no dot segments left
    const isFile = existsSync(named) && statSync(named).isFile();
    // A missing `/app.js` gets a 404, since index.html in place of a script would only fail later
    // and less clearly. `/login` has no extension, so it counts as a route and gets index.html.
    if (!isFile && extname(pathname)) return void response.writeHead(404).end();
    const file = isFile ? named : 'dist/pages/index.html';
    response.writeHead(200, { 'content-type': TYPES[extname(file)] ?? 'application/octet-stream' });
    createReadStream(file).pipe(response);
  });
  return new Promise((resolve) => {
    // If the usual port is taken, the second attempt lets the system choose one, so the port is
    // read from the server once it listens. The handler works once: another error is not retried.
    server.once('error', () => server.listen(0, '127.0.0.1'));
    server.on('listening', () => resolve((server.address() as AddressInfo).port));
    server.listen(USUAL_PORT, '127.0.0.1');
  });
}

function realSettings(): Settings {
  const settings = readSettings(process.env);
  const unset = Object.entries(settings).flatMap(([name, address]) => (isStandIn(address) ? [name] : []));
  if (unset.length > 0) console.warn(`· Set in .env as well, since they lead nowhere: ${unset.join(', ')}`);
  return settings;
}

async function start(): Promise<void> {
  // Recorded before the build, so that a second start meanwhile finds this one and reports it as
  // `building`. The later call adds the page.
  recordScript('start');
  // The build takes a while, and another folder may be started at the same time.
  const held = realService ? undefined : await holdPort(4810);
  // The build receives these settings, so the service's port must be settled before it, long
  // before the service runs.
  const settings = held ? readSettings(process.env, localSettings(`http://127.0.0.1:${held.port}`)) : realSettings();
  await build({ standins: !realService, settings });
  if (held) {
    // The service listens on this very port, so it can start only after the release.
    await held.release();
    // A value already set in the environment wins. The service inherits it, as it is started with
    // a copy of this environment.
    process.env.STANDIN_LIVELY ??= '1';
    await step('Start the stand-in service', () =>
      startServiceProcess('dist-standins/service.js', settings.SERVICE_BASE_URL),
    );
  }
  const page = `http://localhost:${await step('Serve the pages', servePages)}/login`;
  recordScript('start', { page });

  console.log(`\nOpen in a browser: ${page}`);
  // A window that doesn't open is not a failure: the page server keeps this process alive, and the
  // printed address still works in a browser.
  await openWindow().catch((error) => console.log(`No window opens: ${reasonOf(error)}. Ctrl+C stops.`));
}

/**
 * A second start from the same folder builds nothing and only points to the first.
 */
const running = runningScript<{ page?: string }>('start');
if (running) console.log(`Zovo already runs from this folder (process ${running.pid}): ${running.page ?? 'building'}`);
else await start().catch((error) => fail([error]));
