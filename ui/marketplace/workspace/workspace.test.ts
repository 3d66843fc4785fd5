// @vitest-environment happy-dom
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { chooseGame, editForm, removeGame } from '../parts/game-forms.ts';
import { shownPresence } from './coach-dashboard.ts';
import { addedDraft, draftsOf, editedProfile, withTypedTag } from './profile/profile-draft.ts';
import { submitWithdrawal, withdrawals } from './withdrawal.ts';

// The withdrawal cases replace the global fetch. Restoring it after each test keeps one case's
// answers out of the next.
afterEach(() => vi.unstubAllGlobals());

describe('the profile editor', () => {
  // Several games share one comma-separated field. The expectations below show 'lol,apex' coming
  // back as 英雄联盟 and Apex英雄.
  const profile = {
    id: 1,
    user_id: 1,
    status: 1,
    game: 'lol,apex',
    rank: '钻石',
    service_type: '教学',
    price_hour: 3500,
  };
  const drafts = draftsOf(profile);
  const media = { photos: [] };

  // The emoji is one character but two UTF-16 units, so the long cases pin down how length is
  // counted: 教学 and a comma make 3, and 3 + 47 = 50 still fits while 3 + 48 = 51 doesn't. '教学 '
  // must be trimmed before it is compared.
  test.each([
    [' ', { error: '请输入标签名称' }],
    ['上分，娱乐', { error: '标签名称不能包含逗号或换行' }],
    ['教学 ', { error: '该标签已存在' }],
    ['🎮'.repeat(48), { error: '当前游戏的标签总长度不能超过50字' }],
    ['🎮'.repeat(47), { service_type: `教学,${'🎮'.repeat(47)}` }],
  ])('validates the tag "%s"', (tagText, result) => {
    expect(withTypedTag({ ...addedDraft('英雄联盟'), service_type: '教学', tagText })).toEqual(result);
  });

  test('keeps the fields that it does not edit, except for a game that was re-added', () => {
    // Removing a game and choosing it again gives it a new draft: it moves behind Apex英雄, its rank
    // is empty and its price is 5000 instead of 3500.
    const readded = chooseGame(removeGame(drafts, '英雄联盟'), '英雄联盟', addedDraft('英雄联盟'));
    expect(editedProfile(profile, readded, media).game_profiles).toMatchObject([
      { game: 'Apex英雄', rank: '钻石', price_hour: 3500 },
      { game: '英雄联盟', rank: '', price_hour: 5000 },
    ]);
  });

  // editForm changes the game named by `edited`, which is 英雄联盟 at first. The last case switches it
  // to show that the error names the game at fault.
  test.each([
    [draftsOf({ ...profile, game: '' }), '至少选择一个游戏'],
    [editForm(drafts, { priceText: '0.004' }), '英雄联盟：请输入0.01至10000元之间的小时价格'],
    [editForm({ ...drafts, edited: 'Apex英雄' }, { service_type: '' }), 'Apex英雄：至少选择一个服务方向'],
  ])('reports the error of draft %#', (faulty, text) => {
    expect(() => editedProfile(profile, faulty, media)).toThrow(text);
  });
});

test.each([
  ['accepting', true, 'accepting'],
  // Zovo was closed, or had no network.
  ['accepting', false, 'resting'],
  ['away', false, 'away'],
  [undefined, true, 'accepting'],
] as const)('a companion who is %s, online: %s, shows as %s', (presence_state, online, shown) => {
  expect(shownPresence({ id: 1, user_id: 1, status: 1, presence_state, online })).toBe(shown);
});

describe('a withdrawal', () => {
  // Amounts here are hundredths of a yuan, while the form takes yuan: 9.99 is 999 and misses the
  // minimum of 1000, 50.01 is 5001 and exceeds the balance, and 50 uses it up exactly.
  const dashboard = { balance: 5000, withdraw_minimum: 1000 };
  const other = { id: 1, amount: 5000 };
  // The same amount as the other record, so only the id shows that this one is new.
  const own = { id: 2, amount: 5000 };
  const accepted = () => Response.json({ code: 0 });
  const refused = () => Response.json({ code: 400, message: '余额不足' }, { status: 400 });
  const late = () => Response.json({ code: 10_005, message: '请重试' }, { status: 504 });
  const unclear = '未能确认提现结果，申请可能已提交，请先查看提现记录（服务返回：请重试）';
  const notice = '提现申请已提交，等待平台审核打款';

  test.each([
    ['', '账户', accepted, [], '请检查提现金额、门槛和可用余额'],
    ['9.99', '账户', accepted, [], '请检查提现金额、门槛和可用余额'],
    ['50.01', '账户', accepted, [], '请检查提现金额、门槛和可用余额'],
    ['50', ' ', accepted, [], '请填写收款账户信息'],
    ['50', '账户', accepted, [], undefined],
    ['50', '账户', refused, [], '余额不足'],
    // The other one was made in another window, after this one had read the list.
    ['50', '账户', late, [other], unclear],
    ['50', '账户', late, [own, other], undefined],
  ])('of "%s" yuan to "%s" has the outcome of case %#', async (amount, account, answer, after, failure) => {
    // Each GET serves this list. Any other request swaps in `after` before it answers, so a later
    // reading shows what the server recorded even if the answer was a 504.
    let list = [other];
    vi.stubGlobal('fetch', async ({ method }: Request) => {
      if (method === 'GET') return Response.json({ code: 0, data: { ...dashboard, withdrawals: list } });
      list = after;
      return answer();
    });
    // The withdrawals store is shared by the cases. What show returns runs when the test ends,
    // even if an expectation fails.
    onTestFinished(withdrawals.show());
    const form = { amount, account, accountType: 'alipay' };
    await submitWithdrawal(form, dashboard, { onAccepted() {}, async onChanged() {} });
    expect(withdrawals.state.get()).toMatchObject(failure ? { failure: { message: failure } } : { notice });
  });
});
