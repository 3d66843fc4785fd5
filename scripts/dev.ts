// npm run dev: the pages and the stand-in service, both reloaded on every edit.
import { rmSync, writeFileSync } from 'node:fs';
import { ADDRESS_FILE, runningDevServer, startDevServer } from './servers/dev-server.ts';
import { fail } from './steps.ts';

const running = runningDevServer();
if (running) {
  console.log(`Already running: ${running.pages}/login`);
} else {
  const { pages, service } = await startDevServer({ watches: true }).catch((error) => fail([error]));
  writeFileSync(ADDRESS_FILE, JSON.stringify({ pid: process.pid, pages, service }));
  process.on('exit', () => rmSync(ADDRESS_FILE, { force: true }));
  console.log(`Pages: ${pages}/login\nCtrl+C stops (process ${process.pid}).`);
}
