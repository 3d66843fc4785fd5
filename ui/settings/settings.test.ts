// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { subscribeVoiceOverlayPrefs } from '../service/preferences/voice-overlay-prefs.ts';
import {
  formatAccountDeletionTime,
  validateChangePasswordForm,
  validateChangePhoneForm,
  validateIdCardForm,
  validateSetPasswordForm,
} from './account/account-validators.ts';
import { shownGames } from './games/settings-games.ts';
import { BUILTIN_HELP_CONTENT, FRAUD_GUIDE } from './help/builtin-help.ts';
import { findFraudGuide, helpContentOf, searchQuestions } from './help/help-content.ts';
import { switched } from './privacy/privacy-settings.ts';
import { limitBio, profileFormOf, profileUpdateOf } from './profile/profile-form.ts';
import { formatReleaseDate } from './release-notes.ts';
import { deviceOptions } from './voice/audio-devices.ts';
import { recordKey, shortcutRefusal } from './voice/shortcut-rules.ts';

describe('a profile save', () => {
  // The nickname has twelve characters, two above the limit of 10, so it would be refused as a new
  // one.
  const user = {
    nickname: '一二三四五六七八九十十一',
    bio: '旧的',
    gender: 'female',
    avatar: 'avatar/1.webp',
  } as const;
  const stored = profileFormOf(user);
  // In the first case the blanks vanish in normalization, so the nickname counts as unchanged and
  // its length isn't checked. Ten emoji are 20 UTF-16 units but 10 characters, which just fits.
  // Fields equal to the stored ones are left out of the request.
  it.each([
    ['an old long nickname with blanks added', { nickname: ` ${stored.nickname} ` }, {}],
    ['ten emoji', { nickname: '😀'.repeat(10) }, { nickname: '😀'.repeat(10) }],
    ['a new cover and the old avatar', { cover: 'banner/2.webp' }, { cover: 'banner/2.webp' }],
    ['an emptied bio and an undisclosed gender', { bio: '', gender: 'unknown' }, { bio: '', gender: 'unknown' }],
  ] as const)('with %s', (_, edits, body) => expect(profileUpdateOf({ ...stored, ...edits }, stored)).toEqual(body));

  it('refuses a nickname that is too short once trimmed', () => {
    expect(() => profileUpdateOf({ ...stored, nickname: ' a ' }, stored)).toThrow('昵称长度需为 2-10 个字符');
  });
});

// An emoji takes two UTF-16 units. After 198 letters it ends exactly at the limit of 200 and
// stays; after 199 only its first half fits, which `limitBio` removes, leaving 199 letters.
it.each([
  [198, '😀'],
  [199, ''],
])('a bio of %i letters keeps the next emoji as "%s"', (length, kept) => {
  const letters = '字'.repeat(length);
  expect(limitBio(`${letters}😀尾`)).toBe(letters + kept);
});

describe('the account forms', () => {
  const phone = (newPhone: string, currentPhoneCode: string, newPhoneCode: string) =>
    validateChangePhoneForm({ newPhone, currentPhoneCode, newPhoneCode });
  const passwords = (oldPassword: string, newPassword: string, confirmPassword: string) => ({
    oldPassword,
    newPassword,
    confirmPassword,
  });
  // The messages are computed while the table is built. The rows show the order of the checks: the
  // first phone number is refused before the codes are looked at, and a short new password is
  // reported before its mismatch with the repetition.
  it.each([
    [phone('23800000009', '', ''), '请输入新手机号'],
    [phone('13800000009', '12345', ''), '请输入当前手机号 6 位验证码'],
    [phone('13800000009', '123456', '12345a'), '请输入新手机号 6 位验证码'],
    [phone('13800000009', '123456', '123456'), null],
    [validateChangePasswordForm(passwords('12345', '', '')), '请输入原密码'],
    [validateChangePasswordForm(passwords('123456', 'abcde', '')), '新密码至少 6 位'],
    [validateChangePasswordForm(passwords('123456', 'abcdef', 'abcdeF')), '两次输入的新密码不一致'],
    [validateSetPasswordForm(passwords('', 'abcdef', 'abcdef')), null],
    [validateIdCardForm({ name: ' ', idcard: '' }), '请输入真实姓名'],
    [validateIdCardForm({ name: '张三', idcard: '1'.repeat(16) }), '请输入正确的身份证号'],
  ])('report the first failed rule: %s', (message, expected) => expect(message).toBe(expected));
});

describe('formatAccountDeletionTime', () => {
  // The time has no offset, so it is read as local time and the expected texts don't depend on the
  // time zone.
  it.each([
    ['2026-03-09T00:05:00', '2026/03/09 00:05', '2026年3月9日'],
    ['soon', '', ''],
    [undefined, '', ''],
  ])('formats the time %s', (text, deletion, release) => {
    expect([formatAccountDeletionTime(text), formatReleaseDate(text)]).toEqual([deletion, release]);
  });
});

describe('the privacy tab', () => {
  // The last object of a row lists the other switches that change along. Allowing everyone turns
  // the two narrower permissions off, allowing channel members turns `addFriendEveryone` off, and
  // turning a switch off touches no other.
  it.each([
    ['addFriendEveryone', true, { addFriendFriendsOfFriends: false, addFriendChannelMembers: false }],
    ['addFriendChannelMembers', true, { addFriendEveryone: false }],
    ['addFriendEveryone', false, {}],
    ['allowDirectMessages', true, {}],
  ] as const)('the switch %s turned %s', (name, on, others) => {
    expect(switched(name, on)).toEqual({ [name]: on, ...others });
  });
});

describe('the voice tab', () => {
  // Escape cancels even with Ctrl held, and a modifier alone is ignored because the combination
  // isn't complete yet. A bare letter is accepted for ordinary shortcuts but ignored for
  // push-to-talk, which takes it with Ctrl.
  it.each([
    ['Escape', true, false, 'cancel'],
    ['Delete', true, true, { shortcut: '' }],
    ['Control', true, false, 'ignore'],
    ['m', false, false, { shortcut: 'M' }],
    ['m', false, true, 'ignore'],
    ['m', true, true, { shortcut: 'Ctrl+M' }],
  ])('records %s (Ctrl %s, push-to-talk %s)', (key, ctrlKey, restrictUnsafe, outcome) => {
    expect(recordKey({ key, ctrlKey, altKey: false, shiftKey: false, metaKey: false }, restrictUnsafe)).toEqual(
      outcome,
    );
  });

  // `pttShortcut` holds 'f2' in lower case: the first row shows that the comparison ignores case,
  // the last that a shortcut doesn't conflict with itself.
  it.each([
    ['micShortcut', 'F2', '该快捷键已被其他语音功能占用'],
    ['micShortcut', '', undefined],
    ['pttShortcut', '', '按键说话快捷键不能为空'],
    ['pttShortcut', 'F2', undefined],
  ] as const)('checks %s = "%s" against the other shortcuts', (field, shortcut, refusal) => {
    expect(shortcutRefusal({ micShortcut: '', speakerShortcut: '', pttShortcut: 'f2' }, field, shortcut)).toBe(refusal);
  });

  it('names the devices of one kind', () => {
    // The unlabelled device is the third input and is named 麦克风 3: the speaker in front of the
    // inputs isn't counted.
    const inputs = ['Default - USB', 'communications-USB', ''].map((label, id) => ({
      kind: 'audioinput' as const,
      deviceId: `${id}`,
      label,
    }));
    const options = deviceOptions([{ kind: 'audiooutput', deviceId: 'x', label: '' }, ...inputs], 'audioinput');
    expect(options.map(({ label }) => label)).toEqual(['与系统一致', '默认 - USB', '通讯 - USB', '麦克风 3']);
  });
});

describe('the help articles', () => {
  it('are sorted and invalid ones dropped; the fraud guide is added to the community category', () => {
    // An `answer` wins over `paragraphs` and is split at line breaks. An item without `sort` comes
    // before `sort: 1`. Paragraphs that are blank or not text are dropped, as are items with a
    // blank answer or `enabled: false`.
    const items = [
      { question: '后', sort: 1, answer: '甲\r\n\n乙', paragraphs: ['ignored'] },
      { question: '先', paragraphs: [' ', 3, 'Abc'] },
      { question: '空', answer: '\n' },
      { question: '关', answer: '丙', enabled: false },
    ];
    // As a key of a plain object, '__proto__' would set the prototype and lose the category. Its
    // only item is no record, so the category stays with an empty list; the blank name and the
    // array are dropped.
    const categories = [
      { name: '社区相关问题', sort: 2, items },
      { name: '__proto__', items: [7] },
      { name: ' ', items },
      [],
    ];
    const help = helpContentOf({ categories });
    const questions = [
      { question: '先', paragraphs: ['Abc'] },
      { question: '后', paragraphs: ['甲', '乙'] },
      FRAUD_GUIDE,
    ];
    expect([...help.content]).toEqual([
      ['__proto__', []],
      ['社区相关问题', questions],
    ]);
    // Positions count from 0, so the guide follows the two articles at 0 and 1.
    expect(findFraudGuide(help)).toEqual({ category: '社区相关问题', position: 2 });
    expect(['Ab', 'ab'].map((search) => searchQuestions(questions, search).length)).toEqual([1, 0]);
  });

  it.each([undefined, 'text', [{ name: '没有条目' }]])('are the built-in ones for the categories %j', (categories) => {
    expect(helpContentOf({ categories })).toBe(BUILTIN_HELP_CONTENT);
  });
});

describe('the games tab', () => {
  // The blank search shows six of the eight games and leaves out pubg, which a search still finds,
  // trimmed and in another case.
  it.each([
    [' ', ['CS:GO', '战地1', '战地2', '战地3', '战地4', '战地5']],
    [' PUBG ', ['pubg']],
  ])('shows the games for the search "%s"', (search, names) => {
    const games = ['pubg', 'CS:GO', '战地1', '战地2', '战地3', '战地4', '战地5', '战地6'].map((name, id) => ({
      id,
      name,
    }));
    expect(shownGames(games, search).map(({ name }) => name)).toEqual(names);
  });
});

describe('overlay preferences', () => {
  it('saved in another window reach this one', () => {
    const listener = vi.fn();
    const unsubscribe = subscribeVoiceOverlayPrefs(listener);
    localStorage.setItem('zovo_voice_overlay_prefs', '{"enabled":false}');
    // Browsers send `storage` events only to other windows, so the test dispatches them itself.
    // Just the event with the matching key calls the listener, and the fields missing in the
    // stored text get defaults.
    for (const key of ['other', 'zovo_voice_overlay_prefs']) dispatchEvent(new StorageEvent('storage', { key }));
    unsubscribe();
    expect(listener.mock.calls).toEqual([[{ enabled: false, mode: 'all', editMode: false }]]);
  });
});
