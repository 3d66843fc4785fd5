import { readSettings } from '../../bridge/settings.ts';

const given = (globalThis as { zovoSettings?: Record<string, unknown> }).zovoSettings ?? {};

/** Origins and addresses of this installation; the page's `/settings.js` says them. */
export const settings = readSettings(given);
