/*
 * Submits a companion's request to withdraw from the balance. `submitWithdrawal` checks the form
 * against the dashboard's figures, then posts it through `addOnce`, which can read the withdrawal
 * list to look for the request. Progress, errors and the notice live in the shared `withdrawals`
 * state and not in the form.
 */
import { recordsOf } from '../../kit/record.ts';
import { companionPost, companionRead } from '../../service/companion/companion.ts';
import { addOnce } from '../../service/send-once.ts';
import { actionsOn } from '../parts/record-actions.ts';
import { roundedCents } from '../parts/yuan.ts';
import type { CoachDashboard, Withdrawal } from './coach-dashboard.ts';

export const WITHDRAWAL_ACCOUNT_TYPES = [
  { value: 'alipay', label: '支付宝' },
  { value: 'wechat', label: '微信' },
];

interface WithdrawalForm {
  /** Yuan, as typed. */
  amount: string;
  /**
   * One of the values in `WITHDRAWAL_ACCOUNT_TYPES`; it is sent unchanged as `account_type`.
   */
  accountType: string;
  /** Goes into the request and nowhere else. */
  account: string;
}

/** Outlives its form, so that only one runs even when the form is left and opened again. */
export const withdrawals = actionsOn('withdrawal');

const NOTICE = '提现申请已提交，等待平台审核打款';

const readWithdrawals = async (signal: AbortSignal) =>
  recordsOf((await companionRead<CoachDashboard>('/api/coach/dashboard', signal)).withdrawals);

export async function submitWithdrawal(
  form: WithdrawalForm,
  { balance = 0, withdraw_minimum = 0 }: CoachDashboard,
  { onAccepted, onChanged }: { onAccepted(): void; onChanged(): Promise<void> },
): Promise<void> {
  // A second call during a pending one returns silently, leaving the running one's state alone.
  if (withdrawals.state.get().pending) return;
  // Puts the refusal into the shared state instead of throwing, so the caller's promise still
  // resolves.
  const refuse = (text: string) => withdrawals.fail(new Error(text));
  const amount = roundedCents(form.amount);
  const account_info = form.account.trim();
  // Written as a negated range so that NaN is refused too, since its comparisons are all false.
  // With a balance of 5000 and a minimum of 1000, both 1000 and 5000 pass, while 999 and 5001
  // don't. A minimum of 0 still requires at least 1, and a missing balance counts as 0 and refuses
  // everything.
  if (!(amount >= Math.max(1, withdraw_minimum) && amount <= balance)) return refuse('请检查提现金额、门槛和可用余额');
  if (!account_info) return refuse('请填写收款账户信息');

  const accept = () => {
    // Carries `pending` over while setting the notice and drops any earlier error. `accept` is
    // also passed as `onLate`, so it can't assume that `submit` is still running.
    withdrawals.state.set(({ pending }) => ({ pending, notice: NOTICE }));
    onAccepted();
    return onChanged();
  };
  const submit = async () => {
    await addOnce<unknown, Withdrawal>({
      send: () =>
        companionPost('/api/points/withdraw-balance', { amount, account_type: form.accountType, account_info }),
      readList: readWithdrawals,
      like: { amount },
      refresh: onChanged,
      unclear: '未能确认提现结果，申请可能已提交，请先查看提现记录',
      onLate: accept,
    });
    // Returns the promise of `onChanged`, so `submit` finishes only after the caller's refresh.
    await accept();
  };
  await withdrawals.run('submit', submit, { notice: NOTICE });
}
