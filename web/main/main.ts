import { app } from 'electron';

const fail = (text: string) => (error: unknown) => {
  console.error(text, error);
  app.exit(1);
};

// The platform becomes ready once this module is evaluated: imports are awaited here, what they start never is.
if (process.argv.includes('--acc-helper')) {
  const failed = fail('[AccHelper] Helper 启动失败:');
  await import('../../helper/main.ts').then(({ runAccelerationHelper }) => {
    runAccelerationHelper().catch(failed);
  }, failed);
} else {
  // One broken part must not take the others with it.
  process.on('uncaughtException', (error) => console.error('[main] uncaughtException:', error));
  process.on('unhandledRejection', (error) => console.error('[main] unhandledRejection:', error));
  const platform = { isWindows: process.platform === 'win32', isMac: process.platform === 'darwin' };
  await import('./desktop.ts')
    .then(({ startDesktopShell }) => startDesktopShell(platform))
    .catch(fail('[main] 主进程模块加载失败:'));
}
