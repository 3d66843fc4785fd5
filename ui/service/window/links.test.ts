/*
 * Checks how the two links of an advertisement are reduced to one target, and how object keys
 * become picture URLs. The functions are called directly with plain values, so nothing is rendered
 * or opened.
 */
import { describe, expect, it } from 'vitest';
import { activityIconUrl, avatarUrl, cdnUrl } from '../pictures/cdn-url.ts';
import { resolveAdvertisementTarget } from './links.ts';

const site = 'https://example.com/a';

describe('links', () => {
  it.each([
    [{ zovo_url: ' zovo://discover ', link_url: site }, true, { type: 'zovo', url: 'zovo://discover' }],
    [{ zovo_url: 'zovo://discover', link_url: ` ${site} ` }, false, { type: 'http', url: site }],
    [{ zovo_url: 'zovo://', link_url: site }, true, { type: 'http', url: site }],
    [{ zovo_url: null, link_url: 'ftp://example.com' }, true, undefined],
    [{ link_url: 'javascript:alert(1)' }, true, undefined],
    [{ link_url: '/discover' }, false, undefined],
  ])('resolves %j (in the desktop client: %s) to %j', (advertisement, inDesktop, target) => {
    expect(resolveAdvertisementTarget(advertisement, inDesktop)).toEqual(target);
  });

  it('turns object keys into URLs and leaves URLs unchanged', () => {
    const stored = cdnUrl('a/7.png');
    // The pattern wants exactly one slash between the base address and the key.
    expect(stored).toMatch(/^http.*[^/]\/a\/7\.png$/);
    expect([cdnUrl(''), cdnUrl(site), activityIconUrl('data:x'), activityIconUrl('a/7.png')]).toEqual([
      '',
      site,
      'data:x',
      stored,
    ]);
    expect([avatarUrl(null), avatarUrl('/images/default-avatar.png'), avatarUrl('a/7.png')]).toEqual([
      '/images/default-avatar.png',
      '/images/default-avatar.png',
      stored,
    ]);
  });
});
