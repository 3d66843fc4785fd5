// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import {
  appendDirectMessageOriginToCloudData,
  formatDirectMessageOrigin,
  getDirectMessageOrigin,
  openDirectChat,
  rememberDirectMessageOriginFromMessages,
  subscribeDirectMessageOrigin,
} from './direct-message-origin-store.ts';
import type { IMMessage } from './session/sdk.ts';

const origin = (guildName: string, updatedAt: number) => ({ guildId: 'g', guildName, updatedAt });
/**
 * The unrelated reply field is there to show that adding an origin preserves it.
 */
const carrying = (guildName: string, updatedAt: number) =>
  ({
    cloudCustomData: appendDirectMessageOriginToCloudData('{"replyToId":"m"}', origin(guildName, updatedAt)),
  }) as IMMessage;

// Origins persist in local storage, so one test's newer origin could win over the next test's.
beforeEach(() => localStorage.clear());

describe('direct message origin', () => {
  test('stores the newest origin from messages and notifies subscribers', () => {
    const changed = vi.fn();
    const stop = subscribeDirectMessageOrigin('7', '8', changed);
    // Messages are read from the end. The third contains the key but isn't valid JSON, so it is
    // skipped and the second, with time 20, is stored.
    const messages = [
      carrying('旧', 10),
      carrying('夜航船', 20),
      { cloudCustomData: '{zovoDirectMessageOrigin' } as IMMessage,
    ];
    expect(rememberDirectMessageOriginFromMessages('7', '8', messages)?.guildName).toBe('夜航船');
    // Time 10 is older than the stored 20: the stored origin is returned and nothing is written,
    // so the callback count stays at one.
    expect(rememberDirectMessageOriginFromMessages('7', '8', [carrying('旧', 10)])?.guildName).toBe('夜航船');
    expect(changed).toHaveBeenCalledTimes(1);
    expect(formatDirectMessageOrigin(getDirectMessageOrigin('7', '8'))).toBe('来自 夜航船');
    // Origins are kept per viewer, so viewer 9 doesn't see those of viewer 7.
    expect(getDirectMessageOrigin('9', '8')).toBeUndefined();
    stop();
  });

  test('keeps other fields of the custom data, and replaces data that is not an object', () => {
    const added = { zovoDirectMessageOrigin: { version: 1, ...origin('夜航船', 5) } };
    expect(JSON.parse(carrying('夜航船', 5).cloudCustomData)).toEqual({ replyToId: 'm', ...added });
    expect(JSON.parse(appendDirectMessageOriginToCloudData('oops', origin('夜航船', 5)))).toEqual(added);
    expect(appendDirectMessageOriginToCloudData(undefined, undefined)).toBe('');
  });

  test('remembers 100 peers, truncates names, and requires a guild', () => {
    const opened = vi.fn();
    window.addEventListener('chat:open-with-user', ({ detail }) => opened(detail));
    // These are 101 peers with times from 1000 down to 900. Only the newest 100 are kept, so p100
    // drops out.
    for (let peer = 0; peer <= 100; peer += 1) {
      rememberDirectMessageOriginFromMessages('7', `p${peer}`, [carrying('夜', 1000 - peer)]);
    }
    expect(getDirectMessageOrigin('7', 'p100')).toBeUndefined();
    expect(getDirectMessageOrigin('7', 'p0')).toBeDefined();
    // The leading space is trimmed before the cut and doesn't use up one of the 100 characters.
    openDirectChat('8', '7', { guildId: 'g', guildName: ` ${'名'.repeat(120)}`, channelId: '1', channelName: '大厅' });
    expect(formatDirectMessageOrigin(getDirectMessageOrigin('7', '8'))).toBe(`来自 ${'名'.repeat(100)} · 大厅`);
    // Without a guild name nothing is stored, but the chat still opens.
    openDirectChat('9', '7', { guildId: 'g' });
    expect(getDirectMessageOrigin('7', '9')).toBeUndefined();
    expect(opened.mock.calls).toEqual([['8'], ['9']]);
  });
});
