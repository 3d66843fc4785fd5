/*
 * Measures the voice panel in the real application, first its processor share while music plays
 * and a recording runs, then what repeated use leaves in memory. Both parts share one signed-in
 * page, and music and recording are stopped in between. The memory part runs the same rounds twice
 * and judges the second batch against the first.
 */
import { accounts } from '../../standins/service/seed/people.ts';
import { joinVoiceChannel, playMusic, pressInPanel, shareScreen } from '../../tests/helpers/voice-panel.ts';
import { startApplication, watchProcessor } from './application.ts';
import type { Figure } from './figure.ts';

const SECONDS = 10;
const ROUNDS = 20;

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[1]);
  await joinVoiceChannel(main);

  // Leave the channel's view, whose tiles are measured separately.
  await main.getByRole('list', { name: '频道' }).getByText('公告', { exact: true }).click();
  await pressInPanel(main, '开始录音');
  await main.getByRole('button', { name: '停止录音' }).waitFor();

  await playMusic(main);
  const busy = await watchProcessor(main);
  await main.waitForTimeout(3000);
  const before = await busy();
  await main.waitForTimeout(SECONDS * 1000);
  const share = (100 * ((await busy()) - before)) / SECONDS;
  await pressInPanel(main, '背景伴奏');
  await pressInPanel(main, '停止录音');

  const cdp = await main.context().newCDPSession(main);
  // Ends its rounds with music and share stopped, so that two results compare the same idle state.
  const heapAfter = async (rounds: number) => {
    for (let round = 0; round < rounds; round++) {
      await playMusic(main);
      await shareScreen(main);
      await pressInPanel(main, '背景伴奏');
      await pressInPanel(main, '停止共享');
    }
    await main.waitForTimeout(1000);
    // Logged objects stay reachable through the console's entries and would survive the collection
    // that follows.
    await cdp.send('Runtime.discardConsoleEntries');
    await cdp.send('HeapProfiler.collectGarbage');
    return (await cdp.send('Runtime.getHeapUsage')).usedSize;
  };
  // A worklet's memory is outside the page's heap, so the audio contexts are counted too.
  const audioContexts = async () => {
    const { result } = await cdp.send('Runtime.evaluate', { expression: 'AudioContext.prototype' });
    const { objects } = await cdp.send('Runtime.queryObjects', { prototypeObjectId: result.objectId ?? '' });
    const counting = { objectId: objects.objectId, functionDeclaration: 'function () { return this.length }' };
    return Number((await cdp.send('Runtime.callFunctionOn', counting)).result.value);
  };
  // In the first rounds the heap grows by the code that the engine compiles.
  const first = await heapAfter(ROUNDS);
  // Contexts that exist after the first batch are the baseline; only those added by the second
  // count as left behind.
  const contextsBefore = await audioContexts();
  // From 50 MB to 52 MB is a growth of 4 %. A heap that shrank gives a negative figure, which
  // meets the aim.
  const growth = 100 * ((await heapAfter(ROUNDS)) / first - 1);
  const contextsLeft = (await audioContexts()) - contextsBefore;
  await application.close();
  return [
    { name: 'Main-thread share of the voice panel with music and a recording', value: share, unit: '%', aim: 3 },
    { name: `Memory growth after ${ROUNDS} starts and stops of music and share`, value: growth, unit: '%', aim: 5 },
    { name: 'Audio contexts that they leave behind', value: contextsLeft, unit: 'contexts', aim: 0 },
  ];
}
