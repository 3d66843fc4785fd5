// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { settings } from '../service/settings.ts';
import { buildCompanionShareUrl, extractCompanionShare } from './companion-share.ts';
import { messagePlainText, parseGameCard, serializeGameCard } from './game-card.ts';
import {
  buildChannelTargetUrl,
  buildGuildInviteCreateBody,
  buildInviteMessageData,
  extractGuildInviteSearchCode,
  filterInviteContacts,
  isGuildInviteExpired,
} from './guild-invite.ts';

/**
 * Expected links are derived from the configured service address, so these tests hold for
 * whichever host the settings name.
 */
const base = settings.SERVICE_BASE_URL;

// The first row is a round trip through the JSON form. The second is the older pipe form: the
// empty middle field becomes an empty icon, and pipes after the second separator stay in the
// value, giving "7|a". An empty object, a blank game name and text before the opening tag all make
// the parse fail.
test.each([
  [serializeGameCard({ gameName: '星海', value: 'No.7|a' }), { gameName: '星海', value: 'No.7|a' }],
  ['[gamecard]星海||7|a[/gamecard]', { gameName: '星海', gameIcon: '', value: '7|a' }],
  ['[gamecard]{}[/gamecard]', undefined],
  ['[gamecard]{"gameName":" ","value":"7"}[/gamecard]', undefined],
  ['看 [gamecard]星海||7[/gamecard]', undefined],
])('a game card: %s', (text, card) => {
  expect(parseGameCard(text)).toEqual(card);
  // Text that isn't a card has to come back unchanged, because ordinary messages go through the
  // same function.
  expect(messagePlainText(text)).toBe(card ? `${card.gameName} ${card.value}` : text);
});

const share = `${base}/discover/?tab=companion-service&coach_id=12`;

test('a companion link is built on the web origin where the page has none', () => {
  expect(buildCompanionShareUrl(12, 'app://.')).toBe(share);
  expect(buildCompanionShareUrl(12, 'https://me:pw@zovo.example')).toBe(share);
  expect(buildCompanionShareUrl(0)).toBe('');
});

// Angle brackets and spaces around the link are tolerated, and so is a missing slash after
// "discover". A foreign host, a repeated coach_id, a bare "#", a leading zero or trailing words
// reject the whole text.
test.each([
  [`< ${share} >`, 12],
  ['http://localhost:3000/discover?tab=companion-service&coach_id=12', 12],
  ['https://elsewhere.example/discover/?tab=companion-service&coach_id=12', undefined],
  [`${share}&coach_id=13`, undefined],
  [`${share}#`, undefined],
  [share.replace('=12', '=012'), undefined],
  [`${share} 看看`, undefined],
])('a companion share: %s', (text, coachId) => {
  expect(extractCompanionShare(text)?.coachId).toBe(coachId);
});

// With an http base the first row becomes "https\://…/i/ABC123/", which covers the editor's
// escaped colon, the trailing slash and the lowering of the code. Seven characters fit neither the
// link nor the bare six-character form.
test.each([
  [`${base.replace('http:', 'https\\:')}/i/ABC123/`, 'abc123'],
  ['ABC123', 'abc123'],
  ['abc1234', undefined],
])('an invite code in %s', (text, code) => {
  expect(extractGuildInviteSearchCode(text)).toBe(code);
});

test('an invite names its channel, or the recruit hall', () => {
  const guild = { guildId: 'g/1', guildName: ' 夜航船 ' };
  const channel = { ...guild, channelId: '5', channelName: ' 大厅 ' };
  expect(buildInviteMessageData(channel, 'link')).toMatchObject({
    invite_title: '邀请你进入 #大厅',
    server_name: '夜航船',
    server_type: '文本频道 · 大厅',
    target_type: 'text_channel',
  });
  expect(buildInviteMessageData({}, 'link')).toMatchObject({
    invite_title: '邀请你进入服务器',
    server_name: 'ZOVO 服务器',
    server_type: '服务器招募大厅',
  });
  expect(buildGuildInviteCreateBody(guild, '7d')).toMatchObject({ target_type: 'recruit', target_id: 'recruit' });
  // An explicit voice room without a channel id has no target, so no body is built; only the
  // recruit hall can do without one.
  expect(buildGuildInviteCreateBody({ ...guild, targetType: 'voice_room' }, '7d')).toBeUndefined();
  expect(buildChannelTargetUrl(' https://zovo.example// ', guild)).toBe('https://zovo.example/channels/g%2F1/recruit/');
});

test('an invite is over at its time, and when its time is unreadable', () => {
  const now = Date.parse('2026-01-01T00:00:00Z');
  const times = [null, '2026-01-01T00:00:01Z', '2026-01-01T00:00:00Z', '明天'];
  // The second row's end lies one second ahead, so it is still valid. Equality already counts as
  // over, and an unreadable date parses to NaN, which is never later than now.
  expect(times.map((time) => isGuildInviteExpired(time, now))).toEqual([false, false, true, true]);
});

test('contacts are found by name, second line and id', () => {
  const contacts = [{ id: '12', name: 'Alice' }, { id: '3', secondary: '在线 ALI' }, { id: '4' }];
  expect(filterInviteContacts(contacts, ' ali ').map(({ id }) => id)).toEqual(['12', '3']);
  // A blank query trims to the empty string, which every field contains, so even the contact with
  // nothing but an id stays in the list.
  expect(filterInviteContacts(contacts, ' ')).toHaveLength(3);
});
