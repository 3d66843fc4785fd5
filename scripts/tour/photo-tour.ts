import type { Page } from 'playwright-core';
import { accelerationEnvironment } from '../acceleration.ts';
import { startApplication } from '../bench/application.ts';
import { buildIfChanged } from '../builds.ts';
import { printErrors, watchRequests } from '../preview.ts';
import { startTour } from './tour.ts';
import { equipTourist, tourist } from './tourist.ts';

/** The built application at its login, for those who take pictures of the tour. */
export async function startPhotoTour() {
  await buildIfChanged();
  Object.assign(process.env, accelerationEnvironment());
  const application = await startApplication();
  const { world } = application.service;
  equipTourist(world);
  const waits = new WeakMap<Page, () => Promise<void>>();

  return {
    application,
    /** Waits until the page asks for nothing more, pictures included. */
    async settle(page: Page) {
      if (!waits.has(page)) {
        waits.set(page, watchRequests(page));
        // What was requested before isn't watched.
        await page.waitForLoadState('networkidle');
      }
      await waits.get(page)?.();
    },
    async signIn(size: { width: number; height: number }) {
      const main = await application.signIn(tourist);
      printErrors(main);
      await main.setViewportSize(size);
      return { main, tour: await startTour(main, world, { mouse: true }) };
    },
  };
}
