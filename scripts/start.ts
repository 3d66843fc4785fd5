// Builds Zovo and opens it: in Electron if its binary is available, else in browser windows. The pages are also served
// at a URL for any browser.
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { extname, join } from 'node:path';
import { localSettings, readSettings } from '../bridge/settings.ts';
import { accelerationEnvironment } from './acceleration.ts';
import { build } from './builds.ts';
import { freePort, spawnOwned } from './servers/processes.ts';
import { startServiceProcess } from './servers/service-process.ts';
import { realService } from './settings.ts';
import { fail, run, step } from './steps.ts';
import { prepareSystem } from './system.ts';

/** The Electron binary, fetched on first use; undefined if it is unavailable. */
async function electronBinary(): Promise<string | undefined> {
  if (process.env.ZOVO_SHELL === 'browser') return undefined;
  const ask = 'import("electron").then((m) => console.log("\\n" + m.default))';
  try {
    const path = (await run(process.execPath, ['-e', ask])).trim().split('\n').at(-1) ?? '';
    return existsSync(path) ? path : undefined;
  } catch {
    return undefined;
  }
}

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

/** Serves the built pages to any browser, with index.html as the fallback for routes. */
function servePages(port: number): Promise<void> {
  const server = createServer((request, response) => {
    const { pathname } = new URL(request.url ?? '/', 'http://localhost');
    const named = join('dist/pages', pathname); // the URL has no dot segments left
    const isFile = existsSync(named) && statSync(named).isFile();
    if (!isFile && extname(pathname)) return void response.writeHead(404).end();
    const file = isFile ? named : 'dist/pages/index.html';
    response.writeHead(200, { 'content-type': TYPES[extname(file)] ?? 'application/octet-stream' });
    createReadStream(file).pipe(response);
  });
  return new Promise((resolve, reject) => {
    server.on('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
}

try {
  const electron = await step('Find Electron', electronBinary);
  if (!electron) await prepareSystem();
  const settings = readSettings(process.env, localSettings(`http://127.0.0.1:${await freePort(4810)}`));
  await build({ standins: !realService, settings });
  if (!realService) {
    process.env.STANDIN_LIVELY ??= '1';
    await step('Start the stand-in service', () =>
      startServiceProcess('dist-standins/service.js', settings.SERVICE_BASE_URL),
    );
  }
  const port = await freePort(4800);
  await step('Serve the pages', () => servePages(port));

  console.log(`\nOpen in a browser: http://localhost:${port}/login`);
  const display = process.platform !== 'linux' || process.env.DISPLAY;
  if (electron || display) {
    const env = { ...process.env, ...(!realService && accelerationEnvironment()) };
    const shell = electron
      ? spawnOwned(electron, ['.'], { env, stdio: 'inherit' })
      : spawnOwned(
          process.execPath,
          ['--enable-source-maps', '--import', './dist-standins/register.js', 'dist/main.js'],
          {
            env: { ...env, STANDIN_VISIBLE: '1' },
            stdio: 'inherit',
          },
        );
    shell.on('exit', (code) => process.exit(code ?? 0));
  } else {
    console.log('This machine has no display, so no window opens. Ctrl+C stops.');
  }
} catch (error) {
  fail([error]);
}
