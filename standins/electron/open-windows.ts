import type { BrowserWindow } from './windows.ts';

/** Every window that isn't destroyed. The application closes them when it quits. */
export const windows = new Set<BrowserWindow>();
