// npm run dev: the pages and the stand-in service, both reloaded on every edit.
import { runningDevServer, startDevServer } from './servers/dev-server.ts';
import { recordScript } from './servers/running.ts';
import { fail } from './steps.ts';

const running = runningDevServer();
if (running) {
  console.log(`Already running: ${running.pages}/login`);
} else {
  const { pages, service } = await startDevServer({ watches: true }).catch((error) => fail([error]));
  recordScript('dev', { pages, service });
  console.log(`Pages: ${pages}/login\nCtrl+C stops (process ${process.pid}).`);
}
