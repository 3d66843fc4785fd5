import { type SyntheticEvent, useState } from 'react';
import { ignoreHeldEnter } from '../../kit/controls/behaviour/held-enter.ts';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { WalletIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { recordsOf } from '../../kit/record.ts';
import { money } from '../../service/companion/companion.ts';
import { useFailureText } from '../../service/send-once.ts';
import { localDateTime } from '../parts/local-time.ts';
import { useRecordActions } from '../parts/record-actions.ts';
import type { CoachDashboard, Withdrawal } from './coach-dashboard.ts';
import { submitWithdrawal, WITHDRAWAL_ACCOUNT_TYPES, withdrawals } from './withdrawal.ts';
import { Figures, Section } from './workspace-parts.tsx';

/** By status. */
const WITHDRAWAL_STATUSES = [
  { name: '审核中', color: 'text-warning' },
  { name: '已打款', color: 'text-success' },
  { name: '已拒绝', color: 'text-danger-text' },
];

interface CompanionEarningsProps {
  dashboard: CoachDashboard;
  /** Refetches the dashboard; never rejects. */
  onChanged: () => Promise<void>;
}

export function CompanionEarnings({ dashboard, onChanged }: CompanionEarningsProps) {
  const { legacy_orders = 0 } = dashboard;
  const withdrawals = recordsOf(dashboard.withdrawals);
  return (
    <>
      <Figures
        figures={[
          ['可提现余额', `¥${money(dashboard.balance)}`],
          ['今日净入账', `¥${money(dashboard.today_income)}`],
          ['累计净入账', `¥${money(dashboard.settled_income)}`],
          ['待结算实付额', `¥${money(dashboard.pending_gross)}`],
        ]}
      />
      <MessageLine tone="warning">
        {legacy_orders > 0 && `${legacy_orders} 笔历史订单缺少结算凭证，需由平台核对，不计入已确认入账收入。`}
      </MessageLine>
      <div className="grid grid-cols-2 gap-3">
        <WithdrawalRequest dashboard={dashboard} onChanged={onChanged} />
        <Section title="最近50笔提现记录" card>
          {withdrawals.length === 0 ? (
            <EmptyState icon={<WalletIcon />} title="暂无提现申请" className="py-16" />
          ) : (
            <ul className="divide-y divide-line">
              {withdrawals.map((withdrawal) => (
                <WithdrawalLine key={withdrawal.id} withdrawal={withdrawal} />
              ))}
            </ul>
          )}
        </Section>
      </div>
    </>
  );
}

function WithdrawalRequest({ dashboard, onChanged }: CompanionEarningsProps) {
  const [amount, setAmount] = useState('');
  const [accountType, setAccountType] = useState('alipay');
  const [account, setAccount] = useState('');
  const { pending, notice, failure } = useRecordActions(withdrawals);
  const busy = pending !== '';
  const settled = useSettled(busy);
  const error = useFailureText(failure);
  const submit = (event: SyntheticEvent) => {
    event.preventDefault();
    const form = { amount, accountType, account };
    // The answer may be late, and the next amount typed by then.
    const onAccepted = () => setAmount((typed) => (typed === amount ? '' : typed));
    void submitWithdrawal(form, dashboard, { onAccepted, onChanged });
  };
  return (
    <Section title="申请提现" card>
      <p className="text-note text-muted">
        最低 ¥{money(dashboard.withdraw_minimum)}；申请后扣减可用余额，审核拒绝后退回。平台人工审核打款。
      </p>
      <form
        noValidate
        autoComplete="off"
        onKeyDown={ignoreHeldEnter}
        onSubmit={submit}
        className="grid grid-cols-2 gap-3"
      >
        <Field label="提现金额（元）" type="number" min={0} step={0.01} value={amount} onChange={setAmount} />
        <Labelled label="收款方式">
          {(control) => (
            <Select {...control} options={WITHDRAWAL_ACCOUNT_TYPES} value={accountType} onChange={setAccountType} />
          )}
        </Labelled>
        <Field
          label="收款账户与收款人"
          placeholder="填写平台打款所需的账户与收款人"
          maxLength={200}
          spellCheck={false}
          value={account}
          onChange={setAccount}
          className="col-span-2"
        />
        <MessageLine tone={notice ? 'success' : 'error'} className="col-span-2">
          {notice || error}
        </MessageLine>
        <Button type="submit" look="primary" ignoreDoubleClick busy={!settled} className="col-span-2 mt-1">
          {busy ? '提交中…' : '提交提现申请'}
        </Button>
      </form>
    </Section>
  );
}

function WithdrawalLine({ withdrawal: { created_at, amount, status, reject_reason } }: { withdrawal: Withdrawal }) {
  const { name = '未知状态', color = 'text-muted' } = WITHDRAWAL_STATUSES[status] ?? {};
  return (
    <li className="grid grid-cols-[136px_88px_1fr] gap-2 py-2.5 text-note tabular-nums">
      <span className="text-muted">{localDateTime(created_at)}</span>
      <b className="text-right font-semibold">¥{money(amount)}</b>
      <span className={`text-right wrap-anywhere ${color}`}>
        {name}
        {reject_reason && ` · ${reject_reason}`}
      </span>
    </li>
  );
}
