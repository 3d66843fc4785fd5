import { powerMonitor, screen } from 'electron';
import { moments } from '../shell.ts';
import { notifyAppResumed } from '../windows/main-window.ts';

/** The computer sleeps and wakes, and its screens change: both can only be heard once the platform is ready. */
export function registerPower(): void {
  moments.once('ready', () => {
    const screensChanged = () => moments.emit('screens-changed');
    powerMonitor.on('suspend', () => moments.emit('suspend'));
    powerMonitor.on('resume', () => {
      moments.emit('resume');
      notifyAppResumed('system-resume');
    });
    powerMonitor.on('unlock-screen', screensChanged);
    screen.on('display-added', screensChanged);
    screen.on('display-removed', screensChanged);
    screen.on('display-metrics-changed', screensChanged);
  });
}
