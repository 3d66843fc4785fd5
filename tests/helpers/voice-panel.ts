// Helpers that drive the voice panel, for tests and benchmarks.
import type { Page } from 'playwright-core';
import type { VoiceState } from '../../ui/voice/voice.ts';
import { waitForMembership } from './query-cache.ts';

/** Double-clicks the voice channel 挂机听歌 of the open guild 峡谷夜猫子. */
export async function pressVoiceChannel(page: Page): Promise<void> {
  const channels = page.getByRole('list', { name: '频道' });
  // Wait for the members of the channel above: they shift the row when they load.
  await channels.getByText('小满', { exact: true }).waitFor();
  await waitForMembership(page);
  await channels.getByText('挂机听歌', { exact: true }).dblclick();
}

export async function joinVoiceChannel(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
  await pressVoiceChannel(page);
  await page.getByText('语音已连接').waitFor();
}

const panel = (page: Page) => page.getByRole('region', { name: '语音', exact: true });

export const pressInPanel = (page: Page, name: string) =>
  panel(page).getByRole('button', { name, exact: true }).click();

export async function playMusic(page: Page, { tab, volume }: { tab?: string; volume?: number } = {}): Promise<void> {
  await pressInPanel(page, '背景伴奏');
  const picker = page.getByRole('dialog', { name: '背景伴奏' });
  if (tab) await picker.getByRole('tab', { name: tab }).click();
  if (volume !== undefined) await picker.getByRole('slider').fill(String(volume));
  await picker.getByRole('button', { name: '开始伴奏' }).click();
  await panel(page).getByRole('button', { name: '背景伴奏', pressed: true }).waitFor();
}

export async function shareScreen(page: Page): Promise<void> {
  await pressInPanel(page, '共享屏幕');
  await page.getByRole('button', { name: '开始共享' }).click();
  await panel(page).getByRole('button', { name: '停止共享' }).waitFor();
}

/** Starts tracking every track that the page captures or clones, for `liveCaptures`. */
export const watchCaptures = (page: Page) =>
  page.evaluate(`{
    globalThis.captured = [];
    const keep = (stream) => (captured.push(...stream.getTracks()), stream);
    const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = (wanted) => capture(wanted).then(keep);
    const { clone } = MediaStream.prototype;
    MediaStream.prototype.clone = function () { return keep(clone.call(this)); };
    undefined;
  }`);

export const liveCaptures = (page: Page) =>
  page.evaluate<number>('captured.filter((track) => track.readyState === "live").length');

type PlainState = Pick<VoiceState, 'micOn' | 'participants' | 'remoteScreenSharers'> & {
  shareStreamVersions: Record<string, number>;
};

/** The state of the page's engine, found in the provider above the panel. */
export const voiceOf = (page: Page): Promise<PlainState> =>
  panel(page).evaluate((element) => {
    let fiber = Object.entries(element).find(([key]) => key.startsWith('__reactFiber'))?.[1];
    while (!fiber.memoizedProps?.value?.question) fiber = fiber.return;
    const { micOn, participants, remoteScreenSharers, shareStreamVersions } = fiber.memoizedProps.value.get();
    return {
      micOn,
      participants,
      remoteScreenSharers,
      shareStreamVersions: Object.fromEntries(shareStreamVersions),
    };
  });
