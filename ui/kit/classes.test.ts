/*
 * Checks the merge of a component's classes with the caller's. Each case expects an exact string,
 * so the order of the result counts too.
 */
import { describe, expect, test } from 'vitest';
import { classes } from './classes.ts';

describe('classes', () => {
  // In the first row `absolute` replaces `relative` and `size-6` replaces `size-8`, while `grid`
  // stays. With `h-20 px-3`, `size-8 p-2` stays, since a longhand doesn't drop its shorthand.
  test.each([
    ['relative grid size-8', 'absolute size-6', 'grid absolute size-6'],
    ['text-note text-muted text-left', 'text-danger-text', 'text-note text-left text-danger-text'],
    ['text-note text-muted', 'text-[11px]', 'text-muted text-[11px]'],
    ['text-muted hover:text-text', 'hover:text-accent', 'text-muted hover:text-accent'],
    ['size-8 [&>svg]:size-4.5', '[&>svg]:size-3', 'size-8 [&>svg]:size-3'],
    ['h-9 px-4.5 max-h-[calc(100vh-32px)]', 'size-6 p-0', 'max-h-[calc(100vh-32px)] size-6 p-0'],
    ['size-8 p-2 rounded-l', 'h-20 px-3 rounded-t-none', 'size-8 p-2 rounded-l h-20 px-3 rounded-t-none'],
    [
      'outline outline-line bg-raised bg-linear-to-r',
      'outline-accent bg-rail',
      'outline bg-linear-to-r outline-accent bg-rail',
    ],
    ['flex flex-col', undefined, 'flex flex-col'],
  ])('merges "%s" with "%s"', (own, given, merged) => {
    expect(classes(own, given)).toBe(merged);
  });
});
