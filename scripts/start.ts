// Builds Zovo and opens it: with Electron where its binary can be had, else in windows of a browser, and always at an
// address that any browser can show.
import { type ChildProcess, spawn } from 'node:child_process';
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { type AddressInfo, createServer as createProbe } from 'node:net';
import { extname, join } from 'node:path';
import { localSettings, readSettings } from '../bridge/settings.ts';
import { accelerationEnvironment } from './acceleration.ts';
import { build } from './builds.ts';
import { realService } from './settings.ts';
import { fail, run, step } from './steps.ts';
import { prepareSystem } from './system.ts';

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

/** The usual port, or another one while something else has it. */
const freePort = (usual: number): Promise<number> =>
  new Promise((resolve) => {
    const probe = createProbe();
    probe.on('error', () => probe.listen(0, '127.0.0.1'));
    probe.on('listening', () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
    probe.listen(usual, '127.0.0.1');
  });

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

/** Starts the stand-in service, and is done when it answers; what it prints is shown, the accounts among it. */
async function startService(url: string): Promise<void> {
  const child = spawn(process.execPath, ['--enable-source-maps', 'dist-standins/service.js'], {
    env: { ...process.env, PORT: new URL(url).port },
    stdio: 'inherit',
  });
  children.push(child);
  for (let tries = 0; tries < 100; tries += 1) {
    if (child.exitCode !== null) throw new Error('服务没有启动');
    if (await fetch(url).then(Boolean, () => false)) return;
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  throw new Error('服务没有应答');
}

try {
  const electron = await step('查找 Electron', electronBinary);
  if (!electron) await prepareSystem();
  const settings = readSettings(process.env, localSettings(`http://127.0.0.1:${await freePort(4810)}`));
  await build({ standins: !realService, settings });
  if (!realService) await step('启动本地服务', () => startService(settings.SERVICE_BASE_URL));
  const port = await freePort(4800);
  await step('启动页面', () => servePages(port));

  console.log(`\n在浏览器里打开: http://localhost:${port}/login`);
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
