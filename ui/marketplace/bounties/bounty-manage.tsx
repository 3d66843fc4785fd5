/** The publisher's management view. Unlike the detail it doesn't poll, and leaves all validation to the service. */
import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { LockIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { useElementSize } from '../../kit/hooks/use-element-size.ts';
import { recordsOf } from '../../kit/record.ts';
import { BOUNTY_STATUS, bountyPermissions, isSameUser } from '../../service/companion/bounty-rules.ts';
import { companionError, companionQuery, money, type PagedList } from '../../service/companion/companion.ts';
import { queryClient, refreshQueries } from '../../service/query-client.ts';
import { useFailureText } from '../../service/send-once.ts';
import { ReadFailure } from '../parts/read-failure.tsx';
import { useRecordActions } from '../parts/record-actions.ts';
import { type Bounty, bountyGame, toBountyTask } from './bounty.ts';
import {
  BOUNTY_ACTION_NOTICES,
  type BountyAction,
  type BountyActionBody,
  bountyActionsOn,
  sendBountyAction,
} from './bounty-actions.ts';
import type { BountyApplication } from './bounty-application.ts';
import { BountyStatusTag } from './bounty-status-tag.tsx';
import { ApplicantList } from './panels/applicant-list.tsx';
import { ArbitrationForm } from './panels/arbitration-form.tsx';
import { BountyActionButton } from './panels/bounty-action-button.tsx';
import { BountyDisputePanel } from './panels/bounty-dispute-panel.tsx';
import { BountyEscrowSummary } from './panels/bounty-escrow-summary.tsx';
import { BountyReviewWall } from './panels/bounty-review-wall.tsx';
import { BountyFooter, Panel, PanelNote, Requirements, Reward } from './panels/panel.tsx';

interface BountyManageProps {
  taskId: number;
  viewerId?: string;
  onClose: () => void;
}

const ONCE_AN_OPENING = { staleTime: 0, refetchOnWindowFocus: false, refetchOnReconnect: false };

const bountyQuery = (id: number) => ({
  ...companionQuery<Bounty>(['bounty-detail', id], `/api/bounties/${id}`),
  ...ONCE_AN_OPENING,
});

export function BountyManage({ taskId, viewerId, onClose }: BountyManageProps) {
  const query = useQuery(bountyQuery(taskId));
  // A cached record from an earlier opening would show buttons that change a moment later.
  if (!query.isFetchedAfterMount || query.isPending) return <LoadingState>正在读取悬赏信息…</LoadingState>;
  const bounty = query.data;
  const owner = isSameUser(bounty?.user_id, viewerId);
  return (
    <>
      {query.isError && <ReadFailure query={query} retryText="重新加载" />}
      {!query.isError && !owner && (
        <EmptyState icon={<LockIcon />} title="仅悬赏发布者可以管理此任务。" className="py-20">
          <Button size="s" onClick={onClose}>
            关闭
          </Button>
        </EmptyState>
      )}
      {bounty && owner && (
        // Hidden rather than unmounted after a failed fetch, to keep typed input.
        <div hidden={query.isError} className="flex min-h-full grow flex-col gap-3">
          <Management key={`${taskId}:${viewerId}`} bounty={bounty} viewerId={viewerId} onClose={onClose} />
        </div>
      )}
    </>
  );
}

function Management({ bounty, viewerId, onClose }: { bounty: Bounty } & Omit<BountyManageProps, 'taskId'>) {
  const { id, status } = bounty;
  const [bountyKey, listKey] = [
    ['bounty-detail', id],
    ['bounty-applications', id],
  ];
  const applicants = useQuery({
    ...companionQuery<PagedList<BountyApplication>>(listKey, `/api/bounties/${id}/applications`),
    ...ONCE_AN_OPENING,
  });
  const actions = bountyActionsOn(id, viewerId);
  const { pending, notice, failure } = useRecordActions(actions);
  const error = useFailureText(failure);
  const [arbitrating, setArbitrating] = useState(false);
  const [measureFooter, footer] = useElementSize();
  const busy = pending !== '';
  const settled = useSettled(busy, String(status));
  const allowed = bountyPermissions(status, bounty.user_id, viewerId);
  const applications = recordsOf(applicants.data?.list);

  const runBountyAction = async (name: BountyAction, body: BountyActionBody = {}) => {
    const act = async () => {
      const answer = await sendBountyAction(id, name, body, { record: bountyQuery(id), applicantsKey: listKey });
      await queryClient.cancelQueries({ queryKey: bountyKey });
      if (answer?.id === id) queryClient.setQueryData(bountyKey, answer);
      else await refreshQueries(bountyKey);
      await refreshQueries(listKey, ['service-bounties']);
    };
    const succeeded = await actions.run(name, act, {
      notice: BOUNTY_ACTION_NOTICES[name],
      refetch: () => refreshQueries(bountyKey, listKey),
    });
    if (succeeded) setArbitrating(false);
    return succeeded;
  };
  const button = { pending, settled, onRun: runBountyAction, className: 'w-32' };

  return (
    <>
      <Summary bounty={bounty} />
      <BountyEscrowSummary bounty={bounty} />
      <Panel
        title="报名者列表"
        caption={`${bounty.applicants ?? 0} 人报名`}
        control={
          <Button
            size="s"
            look="ghost"
            disabled={busy || applicants.isFetching}
            onClick={() => void applicants.refetch()}
          >
            刷新
          </Button>
        }
      >
        <ListState query={applicants} empty={applications.length === 0} />
        <ApplicantList
          bounty={bounty}
          applications={applications}
          choice={{
            enabled: allowed.canSelect && !busy,
            running: pending === 'select',
            onSelect: (application_id) => runBountyAction('select', { application_id }),
            onContact: onClose,
          }}
        />
      </Panel>
      {/* Sticks to the footer while a long list of applicants scrolls past. */}
      <div style={{ bottom: footer.height - 23 }} className="sticky z-1 -my-3 bg-page py-3">
        <Panel title="任务操作" caption="操作结果将通过系统订单通知同步">
          <div className="flex min-h-9 items-center gap-2.5 text-note text-muted">
            {allowed.canClose && <BountyActionButton action="close" {...button} />}
            {allowed.canStart && <BountyActionButton action="start" look="primary" {...button} />}
            {allowed.canComplete && <BountyActionButton action="complete" look="primary" {...button} />}
            {allowed.canArbitrate && (
              <Button
                ignoreDoubleClick
                aria-expanded={arbitrating}
                disabled={busy}
                onClick={() => setArbitrating(!arbitrating)}
                className="w-32"
              >
                申请平台仲裁
              </Button>
            )}
            {!allowed.canClose &&
              !allowed.canComplete &&
              (status === BOUNTY_STATUS.arbitration
                ? '平台正在处理仲裁，请保持消息畅通。'
                : '此任务已结束，可继续查看报名记录。')}
          </div>
        </Panel>
      </div>
      <ArbitrationForm
        open={arbitrating && allowed.canArbitrate}
        placeholder="请说明遇到的问题及需要平台协助的事项，至少 4 个字"
        pending={pending}
        onSubmit={(reason) => runBountyAction('arbitrate', { reason })}
      />
      <BountyReviewWall task={bounty} viewerId={viewerId} />
      <BountyDisputePanel task={bounty} viewerId={viewerId} />
      <BountyFooter ref={measureFooter} error={error} notice={notice}>
        <Button ignoreDoubleClick onClick={onClose}>
          关闭
        </Button>
      </BountyFooter>
    </>
  );
}

function ListState({ query, empty }: { query: UseQueryResult; empty: boolean }) {
  if (query.isError) return <MessageLine onRetry={query.refetch}>{companionError(query.error)}</MessageLine>;
  return empty && <PanelNote>{query.isPending ? '正在加载报名者…' : '暂时还没有用户报名。'}</PanelNote>;
}

function Summary({ bounty }: { bounty: Bounty }) {
  const { title, game, region, type, description, rank, time } = toBountyTask(bounty);
  return (
    <header className="grid grid-cols-1 gap-3 rounded-m bg-raised p-4">
      <div className="flex items-center gap-4">
        <div className="min-w-0 grow">
          <div className="flex items-center gap-2">
            <BountyStatusTag status={bounty.status} />
            <h3 className="min-w-0 text-title font-semibold wrap-anywhere select-text">{title}</h3>
          </div>
          <p className="truncate text-note text-muted">
            {[bountyGame(game).name, region, type].filter(Boolean).join(' · ')}
          </p>
        </div>
        <Reward yuan={money(bounty.reward_amount)} />
      </div>
      <p className="whitespace-pre-wrap text-muted wrap-anywhere select-text">
        {description || '发布者未补充需求描述'}
      </p>
      <Requirements
        rows={[
          ['段位要求', rank],
          ['时间要求', time],
        ]}
      />
    </header>
  );
}
