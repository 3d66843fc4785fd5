// The composer under the hands of somebody who types, with a real browser's keys and input method.
import { type Browser, type CDPSession, chromium, type Locator, type Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { settings } from '../standins/electron/browser.ts';
import { openBuiltPage } from './built-page.ts';

let browser: Browser;
let page: Page;
let keys: CDPSession;
let composer: Locator;
let field: Locator;
/** Lets the page have the editor, which waits until then. */
let deliverEditor: () => void;

beforeAll(async () => {
  browser = await chromium.launch({ executablePath: settings.chromium });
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
/** What an input method shows while a word is being chosen; with "", it ends. */
const compose = (text: string) =>
  keys.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });

test('keeps every key that is typed while the editor is on its way', async () => {
  await page.keyboard.type('2*3*4 等 ');
  await page.keyboard.press('Home');
  await page.keyboard.type('算 ');
  await compose('kai');
  deliverEditor();
  await page.waitForResponse('**/rich-editor*.js');
  await page.waitForTimeout(50);
  expect(await editor().count()).toBe(0); // a word is being chosen
  await keys.send('Input.insertText', { text: '开黑' });
  await editor().waitFor();
  await page.keyboard.type('!');
  expect(await field.innerText()).toBe('算 开黑!2*3*4 等 ');
  await page.keyboard.press('Enter');
  expect(await sent()).toBe('算 开黑!2*3*4 等');
  expect(await field.innerText()).toBe('\n');
});

test('sends with Enter, but never the word that is being chosen', async () => {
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
  // What was sent, or belongs to another conversation now, can't be brought back by a slip.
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

test('takes over addresses and pictures', async () => {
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

  await paste({ picture: '截图.gif' });
  await page.keyboard.press('Enter');
  expect(await sent()).toBe(address); // the picture is on its way
  await composer.getByRole('button', { name: '预览图片' }).waitFor();
  expect(await sent()).toBe('看');
});
