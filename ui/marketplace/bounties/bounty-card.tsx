/*
 * Draws one bounty as a row of the list: game and terms on the left, publisher and deadline in the
 * middle, reward and buttons on the right. The card holds no state; it derives the status and the
 * viewer's permissions from its props on each render. Those permissions decide whether the main
 * button manages the bounty, applies for it or is disabled. Both buttons only call back to the
 * parent.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ClockIcon, ShieldCheckIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { BOUNTY_STATUS, bountyPermissions } from '../../service/companion/bounty-rules.ts';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { Facts } from '../parts/facts.tsx';
import { localDateTime } from '../parts/local-time.ts';
import { BOUNTY_GAME_ICON, type BountyTask, bountyGame } from './bounty.ts';
import { BountyStatusTag } from './bounty-status-tag.tsx';

interface BountyCardProps {
  task: BountyTask;
  /**
   * Compared with the publisher through `bountyPermissions`, which tells the owner's card from
   * everyone else's.
   */
  viewerId?: string;
  onDetail: () => void;
  /**
   * Serves both roles: the same callback runs for managing and for applying, so the parent has to
   * tell the owner from an applicant.
   */
  onOrder: () => void;
}

export function BountyCard({ task, viewerId, onDetail, onOrder }: BountyCardProps) {
  // A task may come without a status, and then its `closed` flag decides between closed and open.
  // `??` keeps a status of 0, which `||` would discard.
  const status = task.status ?? (task.closed ? BOUNTY_STATUS.closed : BOUNTY_STATUS.open);
  // The main button is disabled only for a viewer who is neither the owner nor allowed to apply,
  // so owners can still manage a bounty that takes no more applications.
  const { owner, canApply } = bountyPermissions(status, task.publisherUserId, viewerId);
  const game = bountyGame(task.game);
  // Shown only while the task isn't marked closed; otherwise the row says that applications have
  // ended, whatever the deadline.
  const deadline = task.application_deadline ? localDateTime(task.application_deadline) : '未设截止';
  // Only the type can be dropped by `filter(Boolean)` below, as the other entries start with a
  // label. The labels also keep those three distinct, which matters because the text of each tag
  // is its React key.
  const tags = [task.type, `目标：${task.target}`, `时长：${task.duration}`, `段位：${task.rank}`];
  return (
    <article aria-label={task.title} className="flex items-center gap-5 rounded-m bg-raised p-4">
      <Picture
        src={game.icon}
        fallback={BOUNTY_GAME_ICON}
        alt={game.name}
        className="size-16 self-start rounded-m object-cover"
      />
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-1">
        <div className="flex items-center gap-2">
          <h3 title={task.title} className="truncate text-lead font-semibold">
            {task.title}
          </h3>
          <BountyStatusTag status={status} />
        </div>
        <p className="truncate text-note text-muted">
          {game.name} · {task.region}
        </p>
        <div className="my-0.5 flex flex-wrap gap-1.5">
          {tags.filter(Boolean).map((tag) => (
            <Tag key={tag} tone="quiet" className="max-w-full overflow-hidden">
              {tag}
            </Tag>
          ))}
        </div>
        <p className="flex items-center gap-1.5 text-hint whitespace-nowrap text-muted">
          <ClockIcon className="size-3.5" />
          期望服务时间
          <span className="truncate text-text">{task.time}</span>
        </p>
      </div>
      <div className="w-60 shrink-0 border-x border-line px-5">
        <div className="mb-2.5 flex items-center gap-2.5">
          <Picture
            src={task.publisherAvatar}
            fallback={DEFAULT_USER_AVATAR}
            className="size-9 rounded-full object-cover"
          />
          <div className="min-w-0">
            <div className="flex items-center gap-1.5">
              <span className="truncate text-note font-medium">{task.publisherName}</span>
              {task.publisherVerified && <Tag>实名认证</Tag>}
            </div>
            <p className="text-hint text-muted">信用分 {task.publisherCreditScore ?? '—'}</p>
          </div>
        </div>
        <Facts
          className="gap-x-3 gap-y-0.5 text-hint"
          rows={[
            ['申请人数', `${task.applicants} 人`],
            ['剩余时间', task.closed ? '报名已截止' : deadline],
          ]}
        />
      </div>
      <div className="grid shrink-0 justify-items-end">
        <b className="text-hero font-bold tabular-nums">¥{task.amount}</b>
        <span className="flex items-center gap-1 text-hint text-muted">
          <ShieldCheckIcon className="size-3.5 text-success" />
          平台担保
        </span>
        <div className="mt-2.5 flex gap-2">
          <Button size="s" onClick={onDetail}>
            查看详情
          </Button>
          <Button size="s" look="primary" disabled={!owner && !canApply} onClick={onOrder}>
            {owner ? '管理悬赏' : '立即报名'}
          </Button>
        </div>
      </div>
    </article>
  );
}
