// The settings of this installation: from the environment, else from the file `.env`, else those of the stand-in service.
import { existsSync } from 'node:fs';
import { readSettings, type Settings } from '../bridge/settings.ts';

if (existsSync('.env')) process.loadEnvFile('.env');

/** Whether a real service is configured; if so, no stand-in is built or started. */
export const realService = Boolean(process.env.SERVICE_BASE_URL);

export const settings: Settings = readSettings(process.env);
