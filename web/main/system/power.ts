/*
 * Turns the system's power and display events into the app's own `lifecycle` events, and tells the
 * main window about a resume.
 */
import { powerMonitor, screen } from 'electron';
import { lifecycle } from '../shell.ts';
import { notifyAppResumed } from '../windows/main-window.ts';

/** Forwards suspend, resume and display events, which are only available once Electron is ready. */
export function registerPower(): void {
  lifecycle.once('ready', () => {
    const screensChanged = () => lifecycle.emit('screens-changed');
    powerMonitor.on('suspend', () => lifecycle.emit('suspend'));
    powerMonitor.on('resume', () => {
      lifecycle.emit('resume');
      notifyAppResumed('system-resume');
    });
    // Unlocking is treated as a change of screens, so listeners must expect `screens-changed` even
    // when no display was added, removed or altered.
    powerMonitor.on('unlock-screen', screensChanged);
    screen.on('display-added', screensChanged);
    screen.on('display-removed', screensChanged);
    screen.on('display-metrics-changed', screensChanged);
  });
}
