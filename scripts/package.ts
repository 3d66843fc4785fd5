// Makes the Windows installer in release/.
import { build } from './builds.ts';
import { realService, settings } from './settings.ts';
import { fail, run, StepFailed, step } from './steps.ts';

try {
  if (process.platform !== 'win32') throw new StepFailed('The installer can only be made on Windows.');
  if (!realService) throw new StepFailed('Name the service in .env first: SERVICE_BASE_URL.');
  await step('Electron', () => run(process.execPath, ['-e', 'import("electron")']));
  await build({ standins: false });
  const env = { UPDATE_FEED_URL: settings.UPDATE_FEED_URL };
  await run('npx', ['--yes', 'electron-builder@26.18.1', '--win', '--config', 'electron-builder.json'], {
    env,
    live: true,
  });
} catch (error) {
  fail([error]);
}
