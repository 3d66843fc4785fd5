/*
 * Measures a university's feed of 300 posts and typing in its longest article, through the running
 * application. The posts are created over HTTP, and the account that signs in is made owner of the
 * guild first. Each reload then yields the main-thread time from the held-back list answer to the
 * drawn list. The editor opens last, after the scripts have been counted, since it may load the
 * code that the count looks for.
 */
import { named } from '../../standins/service/rules/people.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import { type Figure, median } from './figure.ts';
import { countLoadedScripts } from './loaded-scripts.ts';

const ROUNDS = 5;
const TYPED = 'wan shang ba dian ban kai hei, lai de kou yi! ';
/** 10,000 characters in 200 paragraphs. */
const ARTICLE = `<p><b>${'要点'.repeat(5)}</b>${'先保护自己再保护输出'.repeat(4)}</p>`.repeat(200);
/** Strings found only in the editor's and the cropper's code. */
const LATE_TEXTS = ['insertUnorderedList', 'image-cropper', 'date-picker'];

/** The card feed of a university with 300 posts, and a long article in the editor. */
export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  for (let number = 1; number <= 300; number += 1) {
    // Only the last post holds the full article. The others take 2,000 characters of markup: at 64
    // a paragraph, that is 31 paragraphs and the start of another, cut inside its bold text.
    const body = { title: `第 ${number} 篇`, content: number === 300 ? ARTICLE : ARTICLE.slice(0, 2000) };
    await fetch(`${application.service.url}/standin/act`, {
      method: 'POST',
      body: JSON.stringify({ who: '半糖', path: '/api/guilds/109/posts', body }),
    });
  }
  const { world } = application.service;
  const moderator = accounts[1];
  // If the guild were missing, the assignment would go to a throwaway object and change nothing.
  Object.assign(world.guilds.get('109') ?? {}, { owner_id: named(world, moderator.nickname).id });
  const main = await application.signIn(moderator);
  await main.getByRole('button', { name: '滨江理工大学' }).first().click();
  await main.getByRole('list', { name: '频道' }).getByText('社区主页').click();
  await main.getByText('第 300 篇').waitFor();
  const lateCode = await countLoadedScripts(main, LATE_TEXTS);

  // Reloads each time to avoid a cached list; the response is held back until start-up is idle.
  const processorTime = await watchProcessor(main);
  const drawn: number[] = [];
  let answeredAt = 0;
  await main.route('**/posts/manage', async (route) => {
    await main.waitForTimeout(2500);
    // Read after the wait and just before the request goes on, so the start-up work of the reload
    // stays out of the difference.
    answeredAt = await processorTime();
    await route.fallback();
  });
  for (let round = 0; round < ROUNDS; round += 1) {
    await main.reload();
    await main.waitForFunction(() => document.querySelector('[aria-label=高校社区内容流] li') !== null, null, {
      polling: 50,
    });
    // The list item may be in the document before it is painted, so let a frame begin before
    // reading the time.
    await main.evaluate(() => new Promise(requestAnimationFrame));
    drawn.push(1000 * ((await processorTime()) - answeredAt));
  }

  await main.getByRole('button', { name: '内容管理' }).click();
  await main.getByRole('button', { name: '管理第 300 篇' }).click();
  await main.getByRole('menuitem', { name: '编辑' }).click();
  await main.getByText('10000/10000').waitFor();
  await main.getByRole('textbox', { name: '正文' }).press('Control+End');
  const keys: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const before = await processorTime();
    await main.keyboard.type(TYPED, { delay: 60 });
    keys.push((1000 * ((await processorTime()) - before)) / TYPED.length);
  }
  // Proves that no key was lost: 5 rounds of 46 characters bring the counter to 10230/10000.
  // Otherwise the wait times out and the benchmark fails.
  await main.getByText(`${10_000 + ROUNDS * TYPED.length}/10000`).waitFor();
  await application.close();

  return [
    {
      name: 'A home of 300 posts, main-thread time from its answer to the screen after a warm reload',
      value: median(drawn),
      unit: 'ms',
      aim: 100,
    },
    { name: 'Main-thread time of a key in an article of 10,000 characters', value: median(keys), unit: 'ms', aim: 16 },
    { name: 'Editor and cropper code that the feed loads', value: lateCode, unit: 'files', aim: 0 },
  ];
}
