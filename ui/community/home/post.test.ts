// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import type { GuildPost } from '../../service/guild/guild-posts.ts';
import { coverOutputFormat } from './cover/cover-image.ts';
import { postExcerpt } from './feed/feed.ts';
import {
  communityPostStatusLabel,
  compareCommunityPosts,
  isCommunityPostVisible,
  normalizeCommunityLink,
  toCommunityPost,
  toGuildPostBody,
} from './post.ts';
import { formatBeijingDateTime, formatRelativePostTime } from './post-time.ts';

/**
 * A fixed clock, passed as `now` to the functions under test. It is 20:00 in UTC+8.
 */
const NOW = Date.parse('2026-03-20T12:00:00Z');
const at = (ms: number) => new Date(NOW + ms).toISOString();
/**
 * Builds a post from a partial service record; `toCommunityPost` fills in the missing fields, and
 * status is 1 unless given.
 */
const post = (fields: Partial<GuildPost>) => toCommunityPost({ status: 1, ...fields } as GuildPost);

describe('a post', () => {
  // The bounds are exact: a publish time equal to now is already out, and an end time equal to now
  // has expired. `soon` parses to NaN, which fails every comparison and so sets no limit. A future
  // publish time wins over a past end time, and the offline status over both.
  test.each([
    [{ publish_at: at(0), end_at: at(1) }, '发布中'],
    [{ publish_at: 'soon' }, '发布中'],
    [{ publish_at: at(1), end_at: at(-1) }, '待发布'],
    [{ publish_at: 'soon', end_at: at(0) }, '已过期'],
    [{ status: 2, publish_at: at(1) }, '已下架'],
    [{ status: 3 }, '草稿'],
  ])('%o is %s', (fields, label) => {
    expect(communityPostStatusLabel(post(fields), NOW)).toBe(label);
    expect(isCommunityPostVisible(post(fields), NOW)).toBe(label === '发布中');
  });

  test('is sorted first when pinned, then by age', () => {
    // The id is the age in milliseconds, so 3 and 4 are pinned, and the smaller number is the
    // newer post within each group.
    const posts = [-2, -4, -1, -3].map((age) => post({ id: `${-age}`, created_at: at(age), pinned: age < -2 }));
    expect(posts.sort(compareCommunityPosts).map(({ id }) => id)).toEqual(['3', '4', '1', '2']);
  });

  test('is sent with a destination, with wall-clock times read in UTC+8, and without empty fields', () => {
    expect(
      toGuildPostBody(post({ type: 'web', publish_at: '2026-03-20T20:00', end_at: '2026-03-21T00:00:00-05:00' })),
    ).toMatchObject({
      destination: 'activity',
      publish_at: '2026-03-20T12:00:00.000Z',
      end_at: '2026-03-21T05:00:00.000Z',
    });
    // Seconds are cut off, not rounded: 12:00:59 UTC gives 20:00.
    expect(formatBeijingDateTime(NOW + 59_000)).toBe('2026-03-20T20:00');
    // Status 0 and empty times leave out their keys.
    expect(Object.keys(toGuildPostBody(post({ status: 0 })))).toEqual([
      'type',
      'destination',
      'title',
      'content',
      'link_open_mode',
      'pinned',
    ]);
    // An invalid date makes `toISOString` throw.
    expect(() => toGuildPostBody(post({ end_at: 'soon' }))).toThrow();
  });
});

describe('relative post times', () => {
  // Minutes are rounded down: 59 seconds give 0, and 86,340 seconds are 1,439 minutes, or 23
  // hours. From exactly seven days on a date is shown, in the machine's zone, hence 13 or 14
  // March.
  test.each([
    [5, '刚刚'],
    [-59, '刚刚'],
    [-60, '1分钟前'],
    [-86_340, '23小时前'],
    [-604_799, '6天前'],
    [-604_800, expect.stringMatching(/^03\/1[34]$/)],
  ])('a time %i s from now reads %s', (seconds, text) => {
    expect(formatRelativePostTime(at(seconds * 1000), NOW)).toEqual(text);
  });
});

describe('normalizeCommunityLink', () => {
  test.each([
    ['example.com', 'https://example.com/'],
    ['HTTP://example.com/a b', 'http://example.com/a%20b'],
    ['ftp://example.com', undefined],
    ['javascript:alert(1)', undefined],
    ['', undefined],
  ])('turns %s into %s', (text, link) => {
    expect(normalizeCommunityLink(text)).toBe(link);
  });
});

describe('postExcerpt', () => {
  // Decoding first would turn `&lt;b&gt;` into a tag and strip it. The bare `<` in `1 < 2` must
  // survive too.
  test('strips tags before decoding entities', () => {
    expect(postExcerpt('<p>Q&amp;A&nbsp;</p><p>&lt;b&gt; 1 < 2')).toBe('Q&A <b> 1 < 2');
  });
});

describe('the cover image', () => {
  // Only the last extension is replaced, a name with nothing before it falls back to
  // `community-cover`, and PNG gets no quality.
  test.each([
    ['banner.final.jpeg', 'image/jpeg', 'banner.final-cover.jpg', 0.96],
    ['.png', 'image/png', 'community-cover-cover.png', undefined],
    ['a', 'image/webp', 'a-cover.webp', 0.96],
  ])('keeps the format of %s', (picked, type, name, quality) => {
    expect(coverOutputFormat({ name: picked, type })).toEqual({ name, type, quality });
  });
});
