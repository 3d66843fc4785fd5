// Builds Zovo and opens it: with Electron where its binary can be had, else in windows of a browser, and always at an
// address that any browser can show.
import { type ChildProcess, spawn } from 'node:child_process';
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { extname, join } from 'node:path';
import { accelerationEnvironment } from './acceleration.ts';
import { build } from './builds.ts';
import { realService, settings } from './settings.ts';
import { fail, run, step } from './steps.ts';
import { prepareSystem } from './system.ts';

const PAGES_PORT = Number(process.env.PAGES_PORT ?? 4800);
const children: ChildProcess[] = [];
const stopAll = () => {
  for (const child of children) child.kill();
};
process.on('exit', stopAll);
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => process.exit(0));

/** The Electron binary, fetched on first use; undefined where it can't be had. */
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

/** The pages for any browser: a file answers itself, a route the one page that all routes share. */
function servePages(): Promise<void> {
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
    server.listen(PAGES_PORT, '127.0.0.1', resolve);
  });
}

/** Starts the stand-in service, and is done when it answers; what it prints is shown, the accounts among it. */
async function startService(): Promise<void> {
  const { port } = new URL(settings.SERVICE_BASE_URL);
  const child = spawn(process.execPath, ['--enable-source-maps', 'dist-standins/service.js'], {
    env: { ...process.env, PORT: port },
    stdio: 'inherit',
  });
  children.push(child);
  for (let tries = 0; tries < 100; tries += 1) {
    if (child.exitCode !== null) throw new Error(`服务没有启动。端口 ${port} 是否已被占用？`);
    if (await fetch(settings.SERVICE_BASE_URL).then(Boolean, () => false)) return;
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  throw new Error('服务没有应答');
}

try {
  const electron = await step('查找 Electron', electronBinary);
  if (!electron) await prepareSystem();
  await build({ standins: !realService });
  if (!realService) await step('启动本地服务', startService);
  await step('启动页面', servePages);

  console.log(`\n在浏览器里打开: http://localhost:${PAGES_PORT}/login`);
  const display = process.platform !== 'linux' || process.env.DISPLAY;
  if (electron || display) {
    const env = { ...process.env, ...(!realService && accelerationEnvironment()) };
    const shell = electron
      ? spawn(electron, ['.'], { env, stdio: 'inherit' })
      : spawn(process.execPath, ['--enable-source-maps', '--import', './dist-standins/register.js', 'dist/main.js'], {
          env: { ...env, STANDIN_VISIBLE: '1' },
          stdio: 'inherit',
        });
    children.push(shell);
    shell.on('exit', (code) => process.exit(code ?? 0));
  } else {
    console.log('这台电脑没有显示器，窗口不会打开。按 Ctrl+C 结束。');
  }
} catch (error) {
  fail([error]);
}
