import { app } from 'electron';

const fail = (text: string) => (error: unknown) => {
  console.error(text, error);
  app.exit(1);
};

// Electron becomes ready only after this module is evaluated: await the imports, but never the work they start.
if (process.argv.includes('--acc-helper')) {
  const failed = fail('[AccHelper] Helper 启动失败:');
  await import('../../helper/main.ts').then(({ runAccelerationHelper }) => {
    runAccelerationHelper().catch(failed);
  }, failed);
} else {
  // Log uncaught errors, so that one failing module doesn't take the application down.
  process.on('uncaughtException', (error) => console.error('[main] uncaughtException:', error));
  process.on('unhandledRejection', (error) => console.error('[main] unhandledRejection:', error));
  const platform = { isWindows: process.platform === 'win32', isMac: process.platform === 'darwin' };
  await import('./desktop.ts')
    .then(({ startDesktopShell }) => startDesktopShell(platform))
    .catch(fail('[main] 主进程模块加载失败:'));
}
