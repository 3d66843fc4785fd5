/*
 * Creates a page window whose bounds and maximised state survive a restart. Saved bounds pass
 * through `fitBounds` before the window exists, and its current bounds pass through it again
 * whenever the displays change. With a `fixedWidth`, resizing by hand also goes through
 * `resizeVertically`. The state is written when the window is asked to close.
 */
import { type BrowserWindow, type BrowserWindowConstructorOptions, type Rectangle, screen } from 'electron';
import { settingsFile } from '../system/settings-file.ts';
import { fitBounds, resizeVertically, type SizeRules, sameBounds } from './geometry.ts';
import { createPageWindow } from './page-window.ts';

/**
 * Each further display event restarts this delay, so a burst of them leads to one refit.
 */
const REFIT_DELAY_MS = 180;

interface WindowState extends Partial<Rectangle> {
  isMaximized?: boolean;
}

/** A page window that restores its saved bounds, and stays within the connected displays. */
export function createPersistentWindow(
  name: string,
  { fixedWidth, ...options }: BrowserWindowConstructorOptions & { fixedWidth?: number },
): BrowserWindow {
  const rules: SizeRules = { ...options, fixedWidth };
  const file = settingsFile(`window-state-${name}`);
  const saved = (file.get('window-state') ?? {}) as WindowState;
  const inScreens = (bounds: Partial<Rectangle>) => {
    const areas = screen.getAllDisplays().map(({ workArea }) => workArea);
    return fitBounds(bounds, rules, areas, screen.getPrimaryDisplay().workArea);
  };

  const { bounds, ...limits } = inScreens(saved);
  // The fitted bounds and minimum sizes are spread last, so they replace those in `options`.
  const window = createPageWindow({ ...options, ...bounds, ...limits });
  let isMaximized = saved.isMaximized === true && window.isMaximizable();
  // Only after it is shown: maximising shows a hidden window.
  if (isMaximized) window.once('show', () => window.maximize());
  window.on('maximize', () => {
    isMaximized = true;
  });
  window.on('unmaximize', () => {
    isMaximized = false;
  });
  // Saves even if another listener cancels the close. The normal bounds are the ones to return to
  // after maximising, so the flag is stored beside them.
  window.on('close', () => file.set('window-state', { ...window.getNormalBounds(), isMaximized }));

  let refit: NodeJS.Timeout | undefined;
  const refitSoon = () => {
    clearTimeout(refit);
    refit = setTimeout(() => {
      if (window.isDestroyed() || window.isMinimized() || window.isMaximized()) return;
      const now = window.getBounds();
      const { bounds: next, minWidth, minHeight } = inScreens(now);
      // Set before the bounds, since an old, larger minimum could keep the window from shrinking
      // to `next`.
      window.setMinimumSize(minWidth, minHeight);
      if (!sameBounds(next, now)) window.setBounds(next);
    }, REFIT_DELAY_MS);
  };
  screen.on('display-added', refitSoon);
  screen.on('display-removed', refitSoon);
  screen.on('display-metrics-changed', refitSoon);
  // `screen` outlives the window, and would go on calling `refitSoon` for a destroyed one.
  window.once('closed', () => {
    clearTimeout(refit);
    screen.off('display-added', refitSoon);
    screen.off('display-removed', refitSoon);
    screen.off('display-metrics-changed', refitSoon);
  });

  if (fixedWidth !== undefined) {
    window.on('will-resize', (event, proposed, { edge }) => {
      if (window.isMaximized() || window.isMinimized()) return;
      const current = window.getBounds();
      const { workArea } = screen.getDisplayMatching(current);
      const allowed = resizeVertically(current, proposed, edge, rules, workArea);
      // An allowed size is left to the system's own resize; only a differing one is cancelled and
      // replaced.
      if (sameBounds(allowed, proposed)) return;
      event.preventDefault();
      window.setBounds(allowed);
    });
  }
  return window;
}
