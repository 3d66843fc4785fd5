// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import type { ChatMessage } from '../formats/chat-message.ts';
import { SYSTEM_MESSAGE_AVATAR } from '../formats/system-notice.ts';
import { isContinuationMessage } from './continuation.ts';
import { replyData, replyTarget } from './message-summary.ts';
import {
  notificationImageSource,
  orderNotificationTarget,
  scheduledTeamNotificationPath,
} from './notification-target.ts';

// Each row lists both links of a notice and the order expected from them. In the second row the
// first link fails the pattern, so the loop moves on to the web link, whose outer spaces are
// trimmed and whose slash before the query is optional. The last three rows fail on a zero id, an
// unknown role and a scheme outside the anchored pattern.
describe('system notices', () => {
  test.each([
    ['zovo://service-order?id=12&role=coach', undefined, { id: 12, role: 'coach' }],
    ['zovo://channels/1', ' /service-order/?id=12&role=user ', { id: 12, role: 'user' }],
    ['', '/service-order?id=0&role=user', undefined],
    ['', '/service-order?id=12&role=admin', undefined],
    ['https://zovo.example/service-order?id=12&role=user', undefined, undefined],
  ])('finds the order in the links %s and %s', (zovoLink, webLink, target) => {
    expect(orderNotificationTarget(zovoLink, webLink)).toEqual(target);
  });

  // The first row loses from=chat because the path is rebuilt with scheduled_team alone. A leading
  // zero or a plain 0 fails the digit pattern, a segment after recruit fails the path pattern, and
  // the last row lacks the required scheme.
  test.each([
    ['zovo://channels/1/recruit?scheduled_team=7&from=chat', '/channels/1/recruit?scheduled_team=7'],
    ['zovo://channels/1/recruit?scheduled_team=07', undefined],
    ['zovo://channels/1/recruit?scheduled_team=0', undefined],
    ['zovo://channels/1/recruit/2?scheduled_team=7', undefined],
    ['/channels/1/recruit?scheduled_team=7', undefined],
  ])('finds the scheduled team in the link %s', (link, path) => {
    expect(scheduledTeamNotificationPath(link)).toBe(path);
  });

  test('the system avatar does not count as the notice’s picture', () => {
    const toUrl = (key: string) => `cdn/${key}`;
    const images = ['', SYSTEM_MESSAGE_AVATAR, '/images/a.png', 'a.png'];
    expect(images.map((image) => notificationImageSource(image, toUrl))).toEqual([
      '',
      '',
      '/images/a.png',
      'cdn/a.png',
    ]);
  });
});

/**
 * Months count from zero, so 2 is March. The date is local midnight in seconds, the unit of
 * rawTime, so subtracting 1 lands on the previous day.
 */
const midnight = new Date(2026, 2, 8).getTime() / 1000;
const at = (rawTime: number, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id: '1',
  type: 'text',
  avatar: '',
  senderUserId: '8',
  rawTime,
  ...more,
});
const before = at(midnight);

describe('replies and continuations', () => {
  // The doubled backslash is a single one in the content. The summary drops it, while the reply
  // data keeps the Markdown source.
  test.each([
    ['长\\*宽*高', '长*宽*高'],
    ['[gamecard]星海||7[/gamecard]', '星海 7'],
  ])('a reply to %s shows plain text and sends the original content', (content, shown) => {
    const answered = at(midnight, { content });
    expect([replyTarget(answered).content, JSON.parse(replyData(answered)).replyToContent]).toEqual([shown, content]);
  });

  // The five-minute limit is inclusive: 300 seconds still continues, 301 does not. The day row is
  // only one second apart but crosses midnight.
  test.each([
    ['after five minutes', before, at(midnight + 300), true],
    ['after more than five minutes', before, at(midnight + 301), false],
    ['with an earlier time', before, at(midnight - 1), false],
    ['on another day', at(midnight - 1), at(midnight), false],
    ['by another sender', before, at(midnight, { senderUserId: '9' }), false],
    [
      'by the same name',
      at(midnight, { senderUserId: '', author: '阿飞 ' }),
      at(midnight, { senderUserId: '', author: '阿飞' }),
      true,
    ],
    ['after a notice', at(midnight, { type: 'system_notification' }), at(midnight), false],
    ['without a previous one', undefined, at(midnight), false],
  ])('isContinuationMessage for a message %s', (_, previous, message, goesOn) => {
    expect(isContinuationMessage(previous, message)).toBe(goesOn);
  });
});
