import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import type { Bridge } from '../../bridge/channels.ts';
import type { World } from '../../standins/service/world.ts';
import { type PageGuide, pageGuide } from './page-guide.ts';
import type { Gesture, Step, Stop, Target } from './stop.ts';
import { stops } from './stops.ts';

interface WalkOptions {
  /** Called while a stop shows, with its path: 'settings/voice'. */
  visit?(path: string): Promise<void>;
  /** The stops to visit; all by default. Those on the way to them are only passed through. */
  only?(path: string): boolean;
}

interface Tour {
  walk(options?: WalkOptions): Promise<void>;
}

function isClearOfToasts(element: Element): boolean {
  const { x, y, width, height } = element.getBoundingClientRect();
  const toast = document
    .elementFromPoint(x + width / 2, y + height / 2)
    ?.closest('[role=status], [role=alert], [aria-live]');
  return !toast || toast.contains(element);
}

const pathsOf = (list: Stop[], parent = ''): string[] =>
  list.flatMap(({ name, inside = [] }) => [parent + name, ...pathsOf(inside, `${parent}${name}/`)]);

/** The path of every stop, in the order of the walk. */
export const stopPaths = pathsOf(stops);

/**
 * Leads the signed-in main window through its screens. With `mouse` it moves the real pointer, so that hover and focus
 * look as they do for a person; without, it sends the events alone, which is ten times as fast.
 */
export async function startTour(page: Page, world: World, { mouse = false } = {}): Promise<Tour> {
  await page.evaluate(`void (globalThis.tourGuide = (${pageGuide})())`);
  type Guided = { tourGuide: PageGuide };
  const guide = <Name extends keyof PageGuide>(name: Name, ...inputs: Parameters<PageGuide[Name]>) =>
    page.evaluate(
      ([name, inputs]) => {
        const { tourGuide } = globalThis as unknown as Guided;
        return Reflect.apply(tourGuide[name], tourGuide, inputs);
      },
      [name, inputs as unknown[]] as const,
    ) as Promise<Awaited<ReturnType<PageGuide[Name]>>>;

  const aim = (target: Target) =>
    page.evaluateHandle((target) => (globalThis as unknown as Guided).tourGuide.aim(target), target);

  async function press(target: Target, gesture: Gesture) {
    if (!mouse) return guide('press', target, gesture);
    const element = await aim(target);
    // Forced, since a card's text may lie under the button that covers the card.
    await element.waitForElementState('stable');
    await page.waitForFunction(isClearOfToasts, element);
    await element.hover({ force: true });
    const button = gesture === 'rightClick' ? 'right' : 'left';
    await element.click({ button, clickCount: gesture === 'doubleClick' ? 2 : 1, force: true });
    await element.dispose();
  }

  async function fill(target: Target, text: string) {
    const field = await aim(target);
    await field.fill(text);
    await field.dispose();
  }

  /** Answers the file picker inside the page: Playwright's own keeps each input alive, which would count as a leak. */
  async function upload(target: Target, file: string) {
    await page.evaluate(
      (bytes) => {
        HTMLInputElement.prototype.click = function () {
          Reflect.deleteProperty(HTMLInputElement.prototype, 'click');
          const chosen = new DataTransfer();
          chosen.items.add(new File([new Uint8Array(bytes)], 'picture.png', { type: 'image/png' }));
          this.files = chosen.files;
          this.dispatchEvent(new Event('change', { bubbles: true }));
        };
      },
      [...readFileSync(file)],
    );
    await press(target, 'click');
  }

  async function go(address: string) {
    await page.evaluate((path) => (globalThis as unknown as Bridge).appNavigation.openInMain(path), address.slice(1));
  }

  async function take(step: Step): Promise<void> {
    if (typeof step === 'function') {
      const address = step(world);
      return address ? go(address) : undefined;
    }
    if (typeof step === 'string' || step instanceof RegExp || 'in' in step) return press(step, 'click');
    if ('rightClick' in step) return press(step.rightClick, 'rightClick');
    if ('doubleClick' in step) return press(step.doubleClick, 'doubleClick');
    if ('fill' in step) return fill(step.fill, step.text);
    if ('upload' in step) return upload(step.upload, step.file);
    if ('sees' in step) return guide('sees', step.sees);
    return go(step.go);
  }

  const at = (path: string, work: () => Promise<void>) =>
    work().catch((cause) => {
      throw new Error(`The tour stopped at ${path}: ${cause.message}`, { cause });
    });

  async function walk(list: Stop[], parent: string, options: WalkOptions) {
    const { visit, only = () => true } = options;
    for (const stop of list) {
      const path = parent + stop.name;
      if (!pathsOf([stop], parent).some(only)) continue;
      const layersBelow = stop.isLayer ? await guide('countLayers') : 0;
      await at(path, async () => {
        for (const step of stop.open) await take(step);
        if (stop.isLayer) await guide('newLayer');
        await guide('rest');
        if (only(path)) await visit?.(path);
      });
      await walk(stop.inside ?? [], `${path}/`, options);
      await at(`the exit of ${path}`, async () => {
        for (const step of stop.leave ?? []) await take(step);
        if (stop.isLayer && !stop.leave) while ((await guide('countLayers')) > layersBelow) await guide('dismiss');
      });
    }
  }

  return {
    async walk(options = {}) {
      if (!stopPaths.some(options.only ?? (() => true))) throw new Error('The tour has no such stop');
      await walk(stops, '', options);
    },
  };
}
