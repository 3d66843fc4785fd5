// The composer, driven by a real browser's key events and input method (IME).
import type { Browser, CDPSession, Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { launchBrowser } from '../scripts/launch-browser.ts';
import { openBuiltPage } from './helpers/built-page.ts';

let browser: Browser;
let page: Page;
let keys: CDPSession;
let composer: Locator;
let field: Locator;
/** Releases the held request for the editor's chunk. */
let deliverEditor: () => void;

beforeAll(async () => {
  browser = await launchBrowser();
});
afterAll(() => browser?.close());

beforeEach(async () => {
  page = await openBuiltPage(browser, '/gallery/composer?only=频道');
  const asked = new Promise<void>((resolve) => {
    deliverEditor = resolve;
  });
  await page.route('**/rich-editor*.js', async (request) => {
    await asked;
    await request.fallback();
  });
  keys = await page.context().newCDPSession(page);
  composer = page.getByRole('region', { name: '频道' });
  field = composer.getByRole('textbox');
  await field.click();
  return () => page.close();
});

const editor = () => composer.locator('[contenteditable]');
const sent = () => composer.getByRole('status').innerText();
/** Sets the IME composition text; "" ends the composition. */
const compose = (text: string) =>
  keys.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });

test('keeps every key that is typed while the editor is loading', async () => {
  await page.keyboard.type('2*3*4 等 ');
  await page.keyboard.press('Home');
  await page.keyboard.type('算 ');
  await compose('kai');
  deliverEditor();
  await page.waitForResponse('**/rich-editor*.js');
  await page.waitForTimeout(50);
  expect(await editor().count()).toBe(0); // IME composition is in progress
  await keys.send('Input.insertText', { text: '开黑' });
  await editor().waitFor();
  await page.keyboard.type('!');
  expect(await field.innerText()).toBe('算 开黑!2*3*4 等 ');
  await page.keyboard.press('Enter');
  expect(await sent()).toBe('算 开黑!2*3*4 等');
  expect(await field.innerText()).toBe('\n');
});

test('escapes a text that is sent before the editor has loaded', async () => {
  await page.keyboard.type('2*3*4');
  await page.keyboard.press('Enter');
  deliverEditor();
  await expect.poll(sent).toBe('2*3*4');
});

test('sends on Enter, but not during IME composition', async () => {
  deliverEditor();
  await editor().waitFor();
  await compose('jin wan');
  await page.keyboard.press('Enter');
  expect(await sent()).toBe('');
  await keys.send('Input.insertText', { text: '今晚' });
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('**8:30**');
  await page.keyboard.press('Enter');
  expect(await sent()).toBe('今晚\n8:30');
  expect(await composer.locator('strong').innerText()).toBe('8:30');
  // Undo can't restore text that was sent or belongs to another conversation.
  await page.keyboard.press('Control+z');
  expect(await field.innerText()).toBe('\n');
});

const paste = (data: { text?: string; html?: string; picture?: string }) =>
  field.evaluate((element, { text, html, picture }) => {
    const clipboardData = new DataTransfer();
    if (text) clipboardData.setData('text/plain', text);
    if (html) clipboardData.setData('text/html', html);
    if (picture) clipboardData.items.add(new File(['GIF89a'], picture, { type: 'image/gif' }));
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }, data);

test('accepts pasted URLs and pictures', async () => {
  deliverEditor();
  await editor().waitFor();
  const address = 'https://zovo.example/i/a_b_c';
  await paste({ text: address, html: `<a href="${address}"><b>来玩</b></a>` });
  await page.keyboard.press('Enter');
  expect(await composer.getByRole('link', { name: address }).getAttribute('href')).toBe(address);

  await page.keyboard.type('看 ');
  await paste({ picture: 'fail.png' });
  await page.keyboard.press('Enter');
  await page.getByText('图片上传失败，请稍后重试').waitFor();
  expect(await field.innerText()).toBe('看 ');

  await paste({ picture: '图.svg' });
  await page.getByText('无法读取图片').waitFor(); // only the desktop client can draw an SVG safely
  expect(await field.locator('img[alt]').count()).toBe(0);

  await paste({ picture: '截图.gif' });
  await page.keyboard.press('Enter');
  expect(await sent()).toBe(address); // the picture is still uploading
  await composer.getByRole('button', { name: '预览图片' }).waitFor();
  expect(await sent()).toBe('看');
});

const withoutBlanks = (text: string) => text.replace(/\s/g, '');
const links = () =>
  composer
    .getByRole('status')
    .getByRole('link')
    .evaluateAll((all) => all.map((link) => link.getAttribute('href')));

async function expectDrawnAsWritten(text: string, way: string) {
  await page.keyboard.press('Enter');
  expect(withoutBlanks(await sent()), `${way} ${JSON.stringify(text)}`).toBe(withoutBlanks(text));
  expect(await composer.getByRole('status').locator(':not(p, br, a)').count()).toBe(0);
}

const rounds = Array.from({ length: 10 }, (_, round) => `https://zovo.example/r/${round}`);
const WRITTEN: [text: string, links?: string[]][] = [
  [rounds.map((address, round) => `- 第${round}场: 20:00 开始, 报名 ${address}`).join('\n'), rounds],
  ['步骤\n\n    打开 C:\\Games (x86)'],
  ['Error: boom\n\n    at run (src/__main__.js:1:2)\n    at <anonymous> [as a*b*c]'],
  ['长*宽*高'],
  ['(*^▽^*) 好的~~谢谢~~ (`∀´)(`∀´)'],
  ['```\nconst a = 1;\n```'],
  ['报名https://zovo.example/a_b*c_?q=%E4%B8%AD，长*宽*高', ['https://zovo.example/a_b*c_?q=%E4%B8%AD']],
  [
    '*看 https://zovo.example/a* 和 www.zovo.example/__a__/b 吧*',
    ['https://zovo.example/a', 'http://www.zovo.example/__a__/b'],
  ],
];

test('renders typed or pasted text as it was written, with its links', async () => {
  deliverEditor();
  await editor().waitFor();
  for (const [text, addresses = []] of WRITTEN) {
    await paste({ text });
    await expectDrawnAsWritten(text, 'pasted');
    expect(await links()).toEqual(addresses);
  }
  for (const [text, addresses = []] of WRITTEN.slice(1, -1)) {
    for (const [index, line] of text.split('\n').entries()) {
      if (index > 0) await page.keyboard.press('Shift+Enter');
      await page.keyboard.type(line);
    }
    await expectDrawnAsWritten(text, 'typed');
    expect(await links()).toEqual(addresses);
  }
  for (const before of ['好的~~', '好的 ~~']) {
    await page.keyboard.type(before);
    await keys.send('Input.insertText', { text: '谢谢你~~' });
    await expectDrawnAsWritten(`${before}谢谢你~~`, 'committed at once');
  }
});

test('renders random pasted texts as they were written', async () => {
  deliverEditor();
  await editor().waitFor();
  const pieces = [
    ...'!"#$%&\'()*+,-./:;<=>?@[\\]^_`{|}~*_` \n长，',
    ...[
      '**',
      '~~',
      '```',
      '](',
      '![',
      ']:',
      '&amp;',
      '\n1. ',
      '\n- ',
      '\n---\n',
      '\n|-|',
      '\n\n',
      '\n\n    ',
      '宽高',
      'a1',
    ],
    ...[
      'https://zovo.example/r/0',
      'https://zovo.example/a_b*c?x=1&y=%E4%B8%AD',
      'www.zovo.example/a',
      'a@zovo.example',
    ],
  ];
  let seed = 2046;
  const piece = () => {
    seed = (seed * 48_271) % 2_147_483_647;
    return pieces[seed % pieces.length];
  };
  for (let round = 0; round < 80; round += 1) {
    const text = `${Array.from({ length: 5 + round }, piece).join('')}。`;
    await paste({ text });
    await expectDrawnAsWritten(text, 'pasted');
  }
});
