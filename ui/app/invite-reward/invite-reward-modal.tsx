/*
 * Shows the invite dialog from two sources: a POST made on opening yields the code and link, and a
 * query for the referral status yields rewards, progress and invitees. The two are independent, so
 * a failure of one leaves the other's part usable. The content is laid out on a canvas of fixed
 * size, which is zoomed to fit the window, and scrolls within it.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { clamp } from '../../kit/clamp.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CloseIcon } from '../../kit/display/icons.ts';
import { useWindowMeasure } from '../../kit/hooks/use-window-measure.ts';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import { getApiReferralStatusOptions } from '../../service/operations/referral.ts';
import { postApiUserInvite } from '../../service/operations/user.ts';
import { CopyBox } from './copy-box.tsx';
import { FadingScroll } from './fading-scroll.tsx';
import { InviteeTable } from './invitee-table.tsx';
import { InviterBox } from './inviter-box.tsx';
import { MilestoneBar } from './milestone-bar.tsx';
import { RewardCard } from './reward-card.tsx';
import { firstReward, progressOf, rewardsOf } from './rewards.ts';

export interface InviteRewardModalProps {
  open: boolean;
  onClose: () => void;
}

/** The user's invite code, its rewards and the invited users. Stays mounted while closed. */
export function InviteRewardModal({ open, onClose }: InviteRewardModalProps) {
  // The result lives as long as this component is mounted, so a code received once is there at the
  // next opening without another request.
  const invitation = useMutation({ mutationFn: () => answerOf(postApiUserInvite()) });
  // Skips the request while one is running or after one has succeeded; after a failure, closing
  // and opening again makes a new attempt. As an effect event it sees the current state of the
  // mutation without being a dependency. If that state were one, a failure would run the effect
  // again and repeat the request in a loop.
  const ask = useEffectEvent(() => {
    if (!invitation.isPending && !invitation.isSuccess) invitation.mutate();
  });
  useEffect(() => {
    if (open) ask();
  }, [open]);

  return (
    <DialogShell
      open={open}
      onClose={onClose}
      label="邀请有礼"
      className="mt-[7px] max-h-none max-w-none origin-top self-start"
    >
      <Canvas>
        <span className="absolute top-3 right-3">
          <IconButton label="关闭" look="filled" round tip={false} onClick={onClose}>
            <CloseIcon className="text-text" />
          </IconButton>
        </span>
        <InviteReward code={invitation.data?.invite_code} link={invitation.data?.invite_link} />
      </Canvas>
    </DialogShell>
  );
}

/**
 * Leaves 96 pixels of width and 48 of height free around the 788 by 825 canvas and takes the
 * tighter ratio. A window of 1280 by 720 gives 1184 / 788 = 1.50 and 672 / 825 = 0.81, so the
 * scale is 0.81. It does not go above 1, and below about 642 pixels of height it stops shrinking
 * at 0.72. The numbers must change together with the size in Canvas.
 */
const scaleNow = () => clamp(Math.min((innerWidth - 96) / 788, (innerHeight - 48) / 825), 0.72, 1);

/** Keeps its proportions, and scales with the window. */
function Canvas({ children }: { children: ReactNode }) {
  const scale = useWindowMeasure(scaleNow);
  return (
    <div
      style={{ zoom: scale }}
      className="relative h-[825px] w-[788px] bg-[url(/images/invite-reward/background.webp)] bg-cover"
    >
      {children}
    </div>
  );
}

function InviteReward({ code, link }: { code?: string; link?: string }) {
  const { data, isFetchedAfterMount } = useQuery(getApiReferralStatusOptions());
  // Not `isPending`, which after a failure turns true again with every retry: that would drop a typed invite code.
  const loading = !data && !isFetchedAfterMount;
  // Without an answer the status is an empty object, so the count is 0, the rules are undefined
  // and the sections still render. The helpers called with `rules` therefore have to accept
  // undefined.
  const status = data?.data ?? {};
  const { reward_rules: rules, invitee_count: count = 0 } = status;
  const { milestones, filled } = progressOf(count, rules);
  // The progress note puts the current count before the milestone counts: a count of 3 with
  // milestones at 5 and 10 reads 3 / 5 / 10. Reward cards are keyed by description, so two rewards
  // must not share one. The last rule names a cycle of 10 when the service gives no size.
  return (
    <FadingScroll className="absolute inset-x-0 top-[262px] bottom-2.5 px-7">
      <div className="grid grid-cols-[204px_minmax(0,1fr)_248px] gap-3">
        <CopyBox title="我的邀请码" value={code} action="复制" className="font-mono text-title tracking-wider" />
        <CopyBox title="邀请链接" value={link} action="分享" done="邀请链接已复制" />
        <InviterBox status={status} loading={loading} />
      </div>
      <Section title="邀请奖励">
        <ul className="grid grid-cols-4 gap-3">
          {rewardsOf(rules).map((reward) => (
            <RewardCard key={reward.description} {...reward} />
          ))}
        </ul>
      </Section>
      <Section
        title="累计有效邀请进度"
        aside={`当前进度：${[count, ...milestones.map((milestone) => milestone.count)].join(' / ')}`}
      >
        <MilestoneBar milestones={milestones} filled={filled} />
      </Section>
      <Section title="我的召集状态">
        <InviteeTable invitees={recordsOf(status.invitees)} />
      </Section>
      <Section title="活动规则">
        <div className="grid gap-1 pb-4 text-note text-muted">
          <p>1、注册后完成 30 分钟有效开黑，邀请人得{firstReward(rules)} 能量。</p>
          <p>2、战友留下来，你的召集奖励也会继续到账。</p>
          <p>3、单纯注册不计入有效邀请，完成首次开黑才算真正召集成功。</p>
          <p>4、累计邀请满 {rules?.cycle_size ?? 10} 人，重置累计有效邀请进度。</p>
        </div>
      </Section>
    </FadingScroll>
  );
}

function Section({ title, aside, children }: { title: string; aside?: string; children: ReactNode }) {
  return (
    <section className="mt-6">
      <header className="mb-3 flex items-baseline justify-between">
        <h3 className="text-lead font-semibold">{title}</h3>
        <span className="text-note text-muted tabular-nums">{aside}</span>
      </header>
      {children}
    </section>
  );
}
