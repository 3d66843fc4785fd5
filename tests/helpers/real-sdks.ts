// Starts the whole application on the production build, whose real SDKs talk to the simulated clouds.
import { resolve } from 'node:path';
import { settings } from '../../standins/electron/browser.ts';
import { app } from '../../standins/electron/electron.ts';
import { PLAYED_CLOUD_FLAGS, type PlayedClouds, playClouds } from '../../standins/played-clouds/played-clouds.ts';
import { startZovo, type Zovo } from './zovo.ts';

export interface ZovoOnPlayedClouds extends Zovo {
  clouds: PlayedClouds;
}

/**
 * Like `startZovo`, and the only way to run the real SDKs: it blocks every outside host before the browser starts.
 * `npm test` makes the build.
 */
export async function startZovoWithRealSdks(): Promise<ZovoOnPlayedClouds> {
  const clouds = await playClouds();
  settings.hosts = clouds.hosts;
  settings.flags = PLAYED_CLOUD_FLAGS;
  app.getAppPath = () => resolve('dist-production');
  const zovo = await startZovo();
  return {
    ...zovo,
    clouds,
    async close() {
      await zovo.close();
      await clouds.close();
    },
  };
}
