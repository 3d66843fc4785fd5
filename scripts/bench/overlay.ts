/*
 * Measures how much of the main thread the voice overlay uses while ten people are in a call. The
 * main window sends made-up call data through the bridge, and the overlay's own page is the one
 * watched.
 */
import type { Bridge } from '../../bridge/channels.ts';
import type { VoiceOverlayData } from '../../bridge/payloads.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import type { Figure } from './figure.ts';

const SECONDS = 10;

/** Simulates the overlay feed of a call: ten people, two speaking at a time, with a change of speaker every second. */
function speak() {
  const began = Date.now();
  setInterval(() => {
    const turn = Math.floor((Date.now() - began) / 1000);
    // In turn 0 places 0 and 1 speak, in turn 1 places 9 and 0. Between changes of turn the
    // updates carry equal data.
    const members = Array.from({ length: 10 }, (_, place) => ({
      id: String(place),
      name: `队友 ${place + 1}`,
      avatar: '/images/default-avatar.png',
      isSpeaking: (place + turn) % 10 < 2,
      isMuted: place === 9,
    }));
    const data: VoiceOverlayData = { connected: true, mode: 'all', editMode: false, members };
    (globalThis as unknown as Bridge).voiceOverlay.update(data);
  }, 300);
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[0]);
  await main.getByText('搜索社区...').waitFor();
  // The function is sent to the page as source text, so it can't use anything from this module's
  // scope.
  await main.evaluate(speak);
  const overlay = await application.visiblePage('/voice-overlay');
  const busy = await watchProcessor(overlay);
  // Keeps the overlay's start out of the measured span.
  await overlay.waitForTimeout(3000);
  const before = await busy();
  await overlay.waitForTimeout(SECONDS * 1000);
  const share = (100 * ((await busy()) - before)) / SECONDS;
  await application.close();
  return [{ name: 'Main-thread share of the overlay with 10 people', value: share, unit: '%', aim: 1 }];
}
