// Makes the Windows installer in release/.
import { build } from './builds.ts';
import { realService, settings } from './settings.ts';
import { fail, run, StepFailed, step } from './steps.ts';

try {
  if (process.platform !== 'win32') throw new StepFailed('安装包只能在 Windows 上制作。');
  if (!realService) throw new StepFailed('请先在 .env 里写明服务地址 SERVICE_BASE_URL。');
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
