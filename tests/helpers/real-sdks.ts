// Starts the whole application on the production build, whose real SDKs talk to the simulated clouds.
import { createSocket } from 'node:dgram';
import { resolve } from 'node:path';
import { ORIGIN, openPage, settings } from '../../standins/electron/browser.ts';
import { app } from '../../standins/electron/electron.ts';
import { startMediaRelay } from '../../standins/played-clouds/media-relay.ts';
import {
  NO_UDP_FLAGS,
  PLAYED_CLOUD_FLAGS,
  type PlayedClouds,
  playClouds,
} from '../../standins/played-clouds/played-clouds.ts';
import { startZovo, type Zovo } from './zovo.ts';

export interface ZovoOnPlayedClouds extends Zovo {
  clouds: PlayedClouds;
}

/** `npm test` says so when it runs the tests in a network namespace without a way out. */
export const isSealed = process.env.ZOVO_SEALED === '1';

/** Connecting a UDP socket sends nothing: it only looks up the route. */
const hasRoute = (type: 'udp4' | 'udp6', address: string) =>
  new Promise<boolean>((resolve) => {
    const socket = createSocket(type);
    socket.connect(9, address, (error?: Error) => {
      socket.close();
      resolve(!error);
    });
  });

async function refuseOpenNetwork(): Promise<void> {
  const routes = await Promise.all([hasRoute('udp4', '192.0.2.1'), hasRoute('udp6', '2001:db8::1')]);
  if (!isSealed || routes.includes(true)) throw new Error('WebRTC could leave this machine: run `npm test`');
}

/**
 * Like `startZovo`, and the only way to run the real SDKs: it blocks every outside host before the browser starts.
 * `npm test` makes the build. With `media`, sound and pictures flow between the clients, and the network must be sealed.
 */
export async function startZovoWithRealSdks({ media = false } = {}): Promise<ZovoOnPlayedClouds> {
  if (media) await refuseOpenNetwork();
  const clouds = await playClouds();
  settings.hosts = clouds.hosts;
  settings.flags = media ? PLAYED_CLOUD_FLAGS : [...PLAYED_CLOUD_FLAGS, ...NO_UDP_FLAGS];
  app.getAppPath = () => resolve('dist-production');
  const zovo = await startZovo();
  if (media) {
    const page = await openPage('media relay');
    await page.context().grantPermissions(['microphone'], { origin: ORIGIN });
    await page.goto(`${ORIGIN}/bgm-pcm-worklet.js`);
    clouds.voice.relay = await startMediaRelay(page);
  }
  return {
    ...zovo,
    clouds,
    async close() {
      await zovo.close();
      await clouds.close();
    },
  };
}
