/** The upper part of the detail: what the task is, and who offers it. */
import { memo } from 'react';
import { CheckIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { BOUNTY_STATUS } from '../../../service/companion/bounty-rules.ts';
import { DEFAULT_USER_AVATAR } from '../../../service/pictures/cdn-url.ts';
import { Facts } from '../../parts/facts.tsx';
import { localDateTime } from '../../parts/local-time.ts';
import { BOUNTY_GAME_ICON, type Bounty, type BountyTask, bountyGame, toBountyTask } from '../bounty.ts';
import { BountyStatusTag } from '../bounty-status-tag.tsx';
import { Panel, Requirements } from '../panels/panel.tsx';

/**
 * At most two decimals, with no padding: 50 stays 50, and 1234.5 becomes 1,234.5.
 */
const REWARD = new Intl.NumberFormat('zh-CN', { maximumFractionDigits: 2 });

/** The loaded record, with missing fields filled from the list's copy. */
export function shownTask(record: Bounty | undefined, listed: BountyTask): BountyTask {
  // Until the record arrives, the list's copy is shown unchanged, and as the same object.
  if (!record) return listed;
  // Below, `||` also replaces empty texts, while `??` keeps an applicant count of 0. The amount is
  // taken from this conversion only if the record has a reward; otherwise the list's amount stays.
  // The duration comes from the list alone, and target and rank share one field of the record but
  // have separate fallbacks.
  const read = toBountyTask(record);
  return {
    ...read,
    title: record.title || listed.title,
    region: record.region || listed.region,
    type: record.service_type || listed.type,
    target: record.target_rank || listed.target,
    rank: record.target_rank || listed.rank,
    time: record.expected_time || listed.time,
    duration: listed.duration,
    applicants: record.applicants ?? listed.applicants,
    amount: record.reward_amount === undefined ? listed.amount : read.amount,
    publisherName: record.publisher_nickname || listed.publisherName,
    publisherAvatar: read.publisherAvatar ?? listed.publisherAvatar,
  };
}

/**
 * The memo compares `task` by identity, and shownTask builds a new object on each call with a
 * record. The header therefore skips a render only if the caller keeps the object. A task without
 * a status passes -1 to the status tag.
 */
export const BountyHero = memo(function BountyHero({ task }: { task: BountyTask }) {
  // Supplies both the name and the icon. If that icon can't be shown, the picture has the general
  // bounty icon as its fallback.
  const game = bountyGame(task.game);
  return (
    <header className="relative isolate flex items-center gap-4 overflow-hidden rounded-m bg-raised p-5">
      <Picture
        src="/images/discover/mock/bg-card.webp"
        decoding="async"
        className="absolute inset-0 -z-10 size-full object-cover opacity-20"
      />
      <Picture src={game.icon} fallback={BOUNTY_GAME_ICON} className="size-18 shrink-0 rounded-m object-cover" />
      <div className="min-w-0 grow">
        <BountyStatusTag status={task.status ?? -1} />
        <h3 className="text-title font-semibold wrap-anywhere select-text">{task.title}</h3>
        <p className="truncate text-note text-muted">
          {game.name} · {task.region}
        </p>
      </div>
      <p className="grid shrink-0 justify-items-end text-hint text-muted">
        任务赏金
        <b className="text-hero font-bold text-text tabular-nums">¥{REWARD.format(task.amount)}</b>
        <span className="flex items-center gap-1">
          <CheckIcon className="size-3.5 text-success" /> 平台担保
        </span>
      </p>
    </header>
  );
});

/**
 * Empty fields are handled differently here: a missing description is replaced by a request to
 * discuss the details first, and a missing service type leaves out its tag. The second tag is
 * fixed text and doesn't depend on the task. Line breaks in the description are kept, and long
 * words wrap.
 */
export const BountyTerms = memo(function BountyTerms({ task }: { task: BountyTask }) {
  return (
    <div className="flex min-w-0 flex-col gap-3">
      <Panel title="任务要求" caption="发布者的组队偏好">
        <Requirements
          rows={[
            ['目标段位', task.target],
            ['预计时长', task.duration],
            ['服务时间', task.time],
            ['段位要求', task.rank],
          ]}
        />
      </Panel>
      <Panel title="任务说明" className="grow">
        <p className="whitespace-pre-wrap text-muted wrap-anywhere select-text">
          {task.description || '发布者暂未补充任务说明，请在开始前沟通具体需求。'}
        </p>
        <div className="flex gap-1.5">
          {task.type && <Tag tone="quiet">{task.type}</Tag>}
          <Tag tone="quiet">语音开黑</Tag>
        </div>
      </Panel>
    </div>
  );
});

interface PublisherCardProps {
  task: BountyTask;
  /**
   * Comes from the record rather than from the task, so it is undefined until the record has
   * loaded.
   */
  profile: Bounty['publisher_profile'];
  /**
   * Passed separately: the card doesn't read `task.applicants`, so the caller decides which count
   * is current.
   */
  applicants: number;
}

/**
 * The default turns an undefined profile into an empty one, so the card can be drawn before the
 * record arrives. The name, avatar and deadline come from the task and don't have to wait for it.
 */
export const PublisherCard = memo(function PublisherCard({ task, profile = {}, applicants }: PublisherCardProps) {
  // Each of these may be undefined, and its row then says that there is no value yet. Zero is a
  // real value: a positive rate of 0 is shown as 0%. The verified tag needs exactly `true`.
  const { verified, credit_score, positive_rate, published_count, accepted_count } = profile;
  // Used only while the bounty is open. With any other status the row says that applications have
  // closed, even if this time is still ahead.
  const deadline = task.application_deadline ? localDateTime(task.application_deadline) : '未设截止';
  return (
    <Panel title="任务发布人">
      <div className="flex items-center gap-3">
        <Picture
          src={task.publisherAvatar}
          fallback={DEFAULT_USER_AVATAR}
          className="size-10 rounded-full object-cover"
        />
        <b className="truncate font-semibold">{task.publisherName}</b>
        {verified === true && (
          <Tag>
            <CheckIcon /> 实名认证
          </Tag>
        )}
      </div>
      <Facts
        className="gap-x-3 gap-y-1.5"
        rows={[
          ['信用分', credit_score ?? '暂无'],
          ['好评率', positive_rate === undefined ? '暂无' : `${positive_rate}%`],
          ['已完成发布', `${published_count ?? '暂无'} 单`],
          ['已完成接单', `${accepted_count ?? '暂无'} 单`],
          ['剩余时间', task.status === BOUNTY_STATUS.open ? deadline : '报名已截止'],
          ['当前报名', `${applicants} 人`],
        ]}
      />
    </Panel>
  );
});
