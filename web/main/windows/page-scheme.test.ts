/*
 * Checks which file `pageFile` picks for a request path: paths without an extension get
 * index.html, while those that leave the folder or can't be decoded get undefined.
 */
import { sep } from 'node:path';
import { expect, test } from 'vitest';
import { pageFile } from './page-scheme.ts';

test.each([
  ['/', 'index.html'],
  ['/login', 'index.html'],
  ['/channels/12/34', 'index.html'],
  ['/channels/[guildId]/[channelId]', 'index.html'],
  ['/assets/main-x1.js', 'assets/main-x1.js'],
  ['/images/%E5%9B%BE.png', 'images/图.png'],
  ['/%2e%2e/%2e%2e/secret.txt', undefined],
  ['/..%2fpages-of-others/a.js', undefined],
  ['/..%5c..%5csecret.txt', undefined],
  ['/%zz', undefined],
])('the app:// path %s is served by %s', (path, file) => {
  // Joined with the platform's separator, since `pageFile` compares with `folder + sep`.
  const folder = ['', 'app', 'pages'].join(sep);
  expect(pageFile(folder, path)).toBe(file && [folder, ...file.split('/')].join(sep));
});
