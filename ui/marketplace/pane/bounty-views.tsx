import { onDemand } from '../../kit/on-demand.tsx';
import { type BountyTask, toBountyTask } from '../bounties/bounty.ts';
import { applyToBounty, publishBounty, readBounty } from '../bounties/bounty-requests.ts';
import { CompanionDialog } from '../parts/companion-dialog.tsx';
import type { BountyView, DialogHub } from './use-dialog-hub.ts';

const BountyWorkspace = onDemand(async () => (await import('../bounties/bounty-workspace.tsx')).BountyWorkspace);
const BountyPublish = onDemand(async () => (await import('../bounties/bounty-publish.tsx')).BountyPublish);
const BountyDetails = onDemand(async () => (await import('../bounties/bounty-details.tsx')).BountyDetails);
const BountyManage = onDemand(async () => (await import('../bounties/bounty-manage.tsx')).BountyManage);
const BountyApplyForm = onDemand(async () => (await import('../bounties/bounty-apply-form.tsx')).BountyApplyForm);

const TITLES = {
  'my-bounties': '我的悬赏',
  publish: '发布悬赏',
  task: '任务详情',
  manage: '管理悬赏',
  apply: '报名任务',
};

/** Fixed, since a dialog that resized with its content would move its buttons. The form fits into the smallest window. */
const HEIGHTS: Partial<Record<BountyView['type'], string>> = { task: 'h-215', manage: 'h-215', publish: 'h-172' };

interface BountyViewsProps {
  view: BountyView;
  hub: DialogHub<BountyView>;
  viewerId: string | undefined;
  onApply: (task: BountyTask) => void;
}

/** The dialog of the bounty hall. */
export function BountyViews(views: BountyViewsProps) {
  const { view, hub } = views;
  return (
    <CompanionDialog
      title={TITLES[view.type]}
      variant={view.type === 'my-bounties' ? 'orders' : 'bounty'}
      className={HEIGHTS[view.type]}
      closing={hub.closing}
      onClose={hub.close}
    >
      <Content {...views} />
    </CompanionDialog>
  );
}

function Content({ view, hub, viewerId, onApply }: BountyViewsProps) {
  switch (view.type) {
    case 'my-bounties': {
      // A failure propagates to the list, which displays it.
      const open = async ({ id }: { id: number }) => {
        const turn = hub.turns.next();
        const task = toBountyTask(await readBounty(id));
        if (turn.stale) return;
        hub.setMessage('');
        hub.open({ type: 'task', task });
      };
      return <BountyWorkspace key={viewerId} viewerId={viewerId} onOpen={open} />;
    }
    case 'publish':
      return <BountyPublish key={viewerId} viewerId={viewerId} onPublish={publishBounty} onClose={hub.close} />;
    case 'task':
      return (
        <BountyDetails
          task={view.task}
          viewerId={viewerId}
          applyError={hub.message}
          onApply={() => onApply(view.task)}
          onClose={hub.close}
        />
      );
    case 'manage':
      return <BountyManage key={view.task.id} taskId={view.task.id} viewerId={viewerId} onClose={hub.close} />;
    case 'apply':
      return (
        <BountyApplyForm
          task={view.task}
          onApply={(message) => applyToBounty(view.task, message, viewerId)}
          onClose={hub.close}
        />
      );
  }
}
