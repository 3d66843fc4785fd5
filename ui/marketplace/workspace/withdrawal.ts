/** A withdrawal request. It is kept outside its form, so that only one runs even when the form is left and opened again. */

import { recordsOf } from '../../kit/record.ts';
import { createStore } from '../../kit/store.ts';
import { companionPost } from '../../service/companion/companion.ts';
import { sendOnce } from '../../service/send-once.ts';
import { roundedCents } from '../parts/yuan.ts';
import { type CoachDashboard, coachDashboardQuery } from './coach-dashboard.ts';

export const WITHDRAWAL_ACCOUNT_TYPES = [
  { value: 'alipay', label: '支付宝' },
  { value: 'wechat', label: '微信' },
];

interface WithdrawalForm {
  /** Yuan, as typed. */
  amount: string;
  accountType: string;
  /** Goes into the request and nowhere else. */
  account: string;
}

interface WithdrawalState {
  busy: boolean;
  notice?: string;
  failure?: unknown;
}

export const withdrawalStore = createStore<WithdrawalState>({ busy: false });

/** Clears the outcome; called when a form that has shown it unmounts. */
export const forgetWithdrawalOutcome = (): void => withdrawalStore.set(({ busy }) => ({ busy }));

export async function submitWithdrawal(
  form: WithdrawalForm,
  { balance = 0, withdraw_minimum = 0, withdrawals }: CoachDashboard,
  { onAccepted, onChanged }: { onAccepted(): void; onChanged(): Promise<void> },
): Promise<void> {
  if (withdrawalStore.get().busy) return;
  const refuse = (text: string) => withdrawalStore.set({ busy: false, failure: new Error(text) });
  const amount = roundedCents(form.amount);
  const account_info = form.account.trim();
  if (!(amount >= Math.max(1, withdraw_minimum) && amount <= balance)) return refuse('请检查提现金额、门槛和可用余额');
  if (!account_info) return refuse('请填写收款账户信息');

  const earlier = new Set(recordsOf(withdrawals).map(({ id }) => id));
  withdrawalStore.set({ busy: true });
  try {
    await sendOnce<unknown, CoachDashboard>({
      send: () =>
        companionPost('/api/points/withdraw-balance', { amount, account_type: form.accountType, account_info }),
      record: coachDashboardQuery,
      isDone: (dashboard) =>
        recordsOf(dashboard.withdrawals).some((one) => one.amount === amount && !earlier.has(one.id)),
      unclear: '未能确认提现结果，申请可能已提交，请先查看提现记录',
    });
  } catch (failure) {
    return withdrawalStore.set({ busy: false, failure });
  }
  withdrawalStore.set({ busy: true, notice: '提现申请已提交，等待平台审核打款' });
  onAccepted();
  await onChanged();
  withdrawalStore.set((state) => ({ ...state, busy: false }));
}
