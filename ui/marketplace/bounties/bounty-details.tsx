/*
 * Shows one bounty in full, starting from the list's copy and switching to the loaded record when
 * it arrives. `useBountyDetail` supplies the record, the applicants, the permissions and the
 * `perform` call, and the same `source` object is handed to the applicant list and the publisher's
 * buttons. The footer depends on the viewer: owners get the publisher's actions, others a button
 * to apply. The only local state is whether the arbitration form is open.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { BOUNTY_STATUS, bountyPermissions } from '../../service/companion/bounty-rules.ts';
import { companionError } from '../../service/companion/companion.ts';
import type { BountyTask } from './bounty.ts';
import { BountyHero, BountyTerms, PublisherCard, shownTask } from './detail/bounty-overview.tsx';
import { DetailApplicants } from './detail/detail-applicants.tsx';
import { PublisherButtons } from './detail/publisher-buttons.tsx';
import { useBountyDetail } from './detail/use-bounty-detail.ts';
import { ArbitrationForm } from './panels/arbitration-form.tsx';
import { BountyDisputePanel } from './panels/bounty-dispute-panel.tsx';
import { BountyEscrowSummary } from './panels/bounty-escrow-summary.tsx';
import { BountyReviewWall } from './panels/bounty-review-wall.tsx';
import { BountyFooter } from './panels/panel.tsx';

interface BountyDetailsProps {
  /** The list's copy, shown until the bounty has loaded. */
  task: BountyTask;
  viewerId?: string;
  /**
   * Shown in the footer only while `source.error` is empty, as the error of the viewer's last
   * action here comes first.
   */
  applyError: string;
  onApply: () => void;
  onClose: () => void;
}

/** The public view of a bounty. Its input state resets when the bounty or the viewer changes. */
export function BountyDetails(details: BountyDetailsProps) {
  // A new key makes React discard the old instance: going from bounty 42 to 43 as viewer 7 changes
  // it from "42:7" to "43:7". Without it, an arbitration form opened for one bounty would stay
  // open for the next.
  return <Details key={`${details.task.id}:${details.viewerId}`} {...details} />;
}

/**
 * The order matters: while the bounty loads, `status` comes from the list's copy, so the syncing
 * hint goes first. Arbitration comes before the role check because both sides see that hint.
 */
function footerHint(unread: boolean, status: number, owner: boolean): string {
  if (unread) return '正在同步任务状态…';
  if (status === BOUNTY_STATUS.arbitration) return '平台正在处理仲裁，请保持消息畅通。';
  return owner ? '任务变更将通过系统订单通知同步' : '报名后由发布者确认接单人选';
}

function Details({ task: listed, viewerId, applyError, onApply, onClose }: BountyDetailsProps) {
  const source = useBountyDetail(listed.id, viewerId);
  const { detail, record, permissions, pending } = source;
  // Records only the wish to see the form. It also needs `offered.canArbitrate`, so a status
  // change that ends this permission hides the form even while the flag is true.
  const [arbitrating, setArbitrating] = useState(false);
  // `record` is undefined until the bounty has loaded, so the first renders rest on `listed`.
  const task = useMemo(() => shownTask(record, listed), [record, listed]);
  // The list's copy may lack a status; -1 gives the calls below a number to compare.
  const { status = -1 } = task;
  // Computed from the status on screen, so it chooses which controls appear. Whether the apply
  // button is enabled depends on `permissions` from the source instead.
  const offered = bountyPermissions(status, task.publisherUserId, viewerId);
  // `??` keeps a loaded total of 0 and uses the list's count only when there is no total.
  const count = source.applicants.total ?? task.applicants;
  // These panels start below the fold, so they render deferred, and only when the record changes.
  const history = useDeferredValue(
    useMemo(
      () =>
        record && (
          <>
            <BountyReviewWall task={record} viewerId={viewerId} />
            <BountyDisputePanel task={record} viewerId={viewerId} />
          </>
        ),
      [record, viewerId],
    ),
    null,
  );

  const arbitrate = async (reason: string) => {
    const accepted = await source.perform('arbitrate', { reason });
    // Closes the form only on success, so a refused request leaves it open; the result also goes
    // back to the form.
    if (accepted) setArbitrating(false);
    return accepted;
  };

  return (
    <div className="flex min-h-full flex-col gap-3">
      <BountyHero task={task} />
      <MessageLine retryText="重新加载" onRetry={detail.refetch}>
        {detail.isError && `${companionError(detail.error)}，当前展示列表信息，操作暂不可用。`}
      </MessageLine>
      {record ? <BountyEscrowSummary bounty={record} /> : detail.isPending && <Skeleton className="h-18 rounded-m" />}
      <div className="grid grid-cols-[1fr_272px] gap-3">
        <BountyTerms task={task} />
        <PublisherCard task={task} profile={record?.publisher_profile} applicants={count} />
      </div>
      <DetailApplicants source={source} count={count} onClose={onClose} />
      {history}
      <ArbitrationForm
        open={arbitrating && offered.canArbitrate}
        placeholder="请说明遇到的问题及需要平台协助的事项（4—1000字）"
        pending={pending}
        onSubmit={arbitrate}
        onCancel={() => setArbitrating(false)}
      />
      <BountyFooter
        error={source.error || applyError}
        notice={source.notice}
        hint={footerHint(detail.isPending, status, offered.owner)}
      >
        <Button look="ghost" ignoreDoubleClick onClick={onClose}>
          {offered.owner ? '返回任务列表' : '返回列表'}
        </Button>
        {offered.owner ? (
          <PublisherButtons
            source={source}
            status={status}
            offered={offered}
            arbitrating={arbitrating}
            onArbitrate={() => setArbitrating(!arbitrating)}
          />
        ) : (
          <Button look="primary" ignoreDoubleClick disabled={!permissions.canApply} onClick={onApply} className="w-36">
            {status === BOUNTY_STATUS.open ? '立即报名' : '报名已截止'}
          </Button>
        )}
      </BountyFooter>
    </div>
  );
}
