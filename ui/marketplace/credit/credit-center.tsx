/*
 * Shows the signed-in user's credit score, the penalty rules and a paged history of changes, and
 * lets the user request a recovery. One query per history page brings all three, and
 * `CreditCenter` hands the parts to `Summary`, `Rules` and `Change`. After a recovery, `Summary`
 * refreshes the `user-credit` queries, so the new score and history come back down through
 * `CreditCenter` and are not computed here.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Pager, pageCount } from '../../kit/controls/pager.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { ProgressBar } from '../../kit/display/progress-bar.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { recordsOf } from '../../kit/record.ts';
import { companionPost } from '../../service/companion/companion.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { sendOnce } from '../../service/send-once.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';
import { settings } from '../../service/settings.ts';
import { ActionButton, useAction } from '../parts/action.tsx';
import { formatBeijingTime } from '../parts/local-time.ts';
import { ReadFailure } from '../parts/read-failure.tsx';
import {
  CREDIT_PAGE_SIZE,
  type CreditEvent,
  type CreditPenaltyRule,
  creditEventSource,
  type UserCredit,
  userCreditQuery,
} from './user-credit.ts';

/** From this score on, only deals restore credit. */
const RECOVERY_LIMIT = 80;

/** The signed-in user's credit: the score, its rules and its history. */
export function CreditCenter() {
  const [page, setPage] = useState(1);
  // Each history page has its own key, and `keepPreviousData` fills in with the last page until
  // the new one arrives. `isPending` is therefore true only when there is nothing to show yet.
  // Without this, each turn to an unloaded page would swap the whole screen for the loading state
  // and unmount `Summary` with its messages.
  const query = useQuery({ ...userCreditQuery(getCurrentUserId(), page), placeholderData: keepPreviousData });
  if (query.isPending) return <LoadingState>正在读取信用信息…</LoadingState>;
  // Data from an earlier success outlives a failed reload, so the failure view appears only when
  // there is no record at all.
  if (!query.data) return <ReadFailure query={query} />;
  // `total` counts the changes on all pages, so it decides about the pager below: 20 changes fit
  // on one page and show none, 21 bring it up. A missing total counts as 0.
  const { total = 0, rules } = query.data;
  const events = recordsOf(query.data.events);
  return (
    <section aria-label="信用中心" className="grid grid-cols-1 gap-4">
      <Summary credit={query.data} />
      <Rules rules={recordsOf(rules)} />
      <section className="grid grid-cols-1 gap-2 rounded-m bg-raised p-5">
        <header className="flex items-baseline justify-between">
          <h3 className="text-lead font-semibold">信用变动</h3>
          <span className="text-note text-muted">共 {total} 条</span>
        </header>
        {events.length === 0 ? (
          <EmptyState title="暂无信用变动记录" />
        ) : (
          <ul className="divide-y divide-line">
            {events.map((event) => (
              <Change key={event.id} event={event} />
            ))}
          </ul>
        )}
        {total > CREDIT_PAGE_SIZE && (
          <Pager bare label="信用变动分页" page={page} pages={pageCount(total, CREDIT_PAGE_SIZE)} onChange={setPage} />
        )}
      </section>
    </section>
  );
}

/**
 * A missing score counts as 0, both for the bar and as the base against which a recovery is
 * measured.
 */
function Summary({ credit: { score = 0, level, restricted, can_recover, recover_at } }: { credit: UserCredit }) {
  const action = useAction();
  const [recovered, setRecovered] = useState(false);
  const recover = async () => {
    // Takes away the success line of an earlier run, so it cannot stand beside the error of this
    // one.
    setRecovered(false);
    // Repeating a recovery is not harmless, so the request goes out together with the record that
    // can tell whether it took effect. If this rejects, the lines after it do not run, and no
    // success is shown.
    await sendOnce({
      send: () => companionPost('/api/user/credit/recover'),
      record: userCreditQuery(getCurrentUserId(), 1),
      // `score` is the value from the render whose button was pressed. Going from 70 to 75 with
      // `can_recover` now false counts as done. Both conditions are needed: a settled deal can
      // also raise the score, and a closed recovery alone does not prove that points were added.
      isDone: (now) => !now.can_recover && (now.score ?? 0) > score,
      unclear: '未能确认恢复结果，信用分可能已恢复，请先查看信用变动',
    });
    // Set before the refresh, so the success line does not wait for the reload.
    setRecovered(true);
    await refreshQueries(['user-credit']);
  };
  // The hint depends on the score, the button only on `can_recover` from the service. A score of
  // 79 shows the earliest time for a request; 80 shows the advice to go on through deals instead.
  return (
    <>
      <div className="flex items-center justify-between gap-8 rounded-m bg-raised p-5">
        <div className="w-72">
          <p className="text-note text-muted">我的信用分</p>
          <p className="flex items-center gap-3">
            <span className="text-muted tabular-nums">
              <b className="text-hero font-bold text-text">{score}</b> / 100
            </span>
            {level && <Tag tone={restricted ? 'danger' : 'accent'}>{level}</Tag>}
          </p>
          <ProgressBar label="信用分" percent={score} tone={restricted ? 'danger' : 'accent'} className="mt-2" />
        </div>
        <div className="grid justify-items-end gap-2">
          <ActionButton look="primary" action={action} busyText="处理中…" disabled={!can_recover} onRun={recover}>
            申请恢复 5 分
          </ActionButton>
          <p className="text-hint text-faint">
            {score >= RECOVERY_LIMIT
              ? '信用分达到80分后，可通过正常履约继续恢复'
              : `最早可申请：${formatBeijingTime(recover_at)}`}
          </p>
        </div>
      </div>
      <MessageLine>
        {restricted && '信用分低于60分，暂不能发起新交易或报名；已有订单、退款与申诉可继续处理。'}
      </MessageLine>
      <MessageLine>{action.error}</MessageLine>
      <MessageLine tone="success">{recovered && '信用分已恢复'}</MessageLine>
    </>
  );
}

/**
 * The paragraphs are fixed text, while the list of penalties comes from the service, so a changed
 * rule there updates only the list. The 80 points named in the text must be kept in step with
 * `RECOVERY_LIMIT`. `empty:hidden` removes the list and its margins when there are no rules.
 */
function Rules({ rules }: { rules: CreditPenaltyRule[] }) {
  const address = settings.OPERATOR_CONTACT_EMAIL;
  return (
    <section className="grid grid-cols-1 gap-2 rounded-m bg-raised p-5 text-note text-muted">
      <h3 className="text-lead font-semibold text-text">信用规则</h3>
      <p>初始100分，最低0分。90～100分优秀，80～89分良好，60～79分合格，低于60分限制新交易。</p>
      <p>
        正常履约并完成结算，双方各恢复1分，每天最多3分，同一交易对象每天只计一次。订单金额须不少于1元；仲裁结算、退款和历史订单不补分。
      </p>
      <p>
        连续7天无新增扣分，可主动申请恢复5分，每7天一次，最多恢复至80分。差评、投诉、网络中断和普通取消不会自动扣分。
      </p>
      <ul className="my-1 grid grid-cols-3 gap-2 empty:hidden">
        {rules.map(({ code, name, delta }) => (
          <li key={code} className="flex justify-between gap-3 rounded-s bg-page px-3 py-2 text-text">
            {name}
            <span className="shrink-0 text-danger-text tabular-nums">{delta} 分</span>
          </li>
        ))}
      </ul>
      <p>
        违规由平台核实后处理，同一业务记录只处罚一次。对扣分有异议，可通过「设置 → 帮助反馈」提交流水编号和证据，或联系{' '}
        <a href={`mailto:${address}`} className="text-accent underline underline-offset-2 select-text">
          {address}
        </a>
        ；核实成立后撤销处罚。
      </p>
    </section>
  );
}

function Change({ event }: { event: CreditEvent }) {
  // A missing `delta` counts as 0 and is shown without a sign. A gain gets an explicit plus, as in
  // +5, while a loss already carries its minus and is the only case in the danger colour.
  const { id, reason, reversed, created_at, delta = 0, score_after } = event;
  // Empty for a change without a source, which also drops the separator in front of it.
  const source = creditEventSource(event);
  return (
    <li className="flex items-center justify-between gap-6 py-3">
      <div className="min-w-0">
        <p className="wrap-anywhere">
          {reason} {reversed && <Tag tone="quiet">已撤销</Tag>}
        </p>
        <p className="text-hint text-faint select-text">
          {formatBeijingTime(created_at)} · 流水 #{id}
          {source && ` · ${source}`}
        </p>
      </div>
      <p className="shrink-0 text-right tabular-nums">
        <b className={`block font-semibold ${delta < 0 ? 'text-danger-text' : 'text-success'}`}>
          {delta > 0 ? `+${delta}` : delta}
        </b>
        <span className="text-hint text-faint">变更后 {score_after} 分</span>
      </p>
    </li>
  );
}
