import { readSettings } from '../../bridge/settings.ts';

const given = (globalThis as { zovoSettings?: Record<string, unknown> }).zovoSettings ?? {};

/** The origins and URLs of this installation, from the page's `/settings.js`. */
export const settings = readSettings(given);
