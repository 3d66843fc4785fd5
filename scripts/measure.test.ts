/*
 * Checks the verdict of `measureAndShow` on small modules written to a temporary folder, which are
 * really bundled and run in a child process.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { measureAndShow } from './measure.ts';

/**
 * Returns source text, not an object, so that values such as NaN arise in the child process and
 * must survive the way back.
 */
const figure = (value: string, aim = 'aim: 0') => `[{ name: '', unit: '', value: ${value}, ${aim} }]`;

// The last case exits with code 0 before it sends any figures, which must still count as a
// failure.
test.each([
  ['meets its aim', figure('0'), true],
  ['has no aim', figure('5', ''), true],
  ['misses its aim', figure('1'), false],
  ['is no number', figure('Number.NaN'), false],
  ['is the greatest of nothing', figure('Math.max()'), false],
  ['throws', 'Promise.reject("No figures, as intended")', false],
  ['ends its process', 'process.exit()', false],
])('a measurement that %s', async (_case, figures, passes) => {
  const folder = mkdtempSync(join(tmpdir(), 'measure-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const module = join(folder, 'example.ts');
  writeFileSync(module, `export const measure = async () => ${figures};`);
  expect(await measureAndShow(module)).toBe(passes);
});
