/*
 * Displays what the user is doing right now and lets them hide it from others. The switch writes
 * to the privacy record through usePrivacySettings and shows the new choice while the save is
 * still running. The activity itself comes from local detection, or from the service's last known
 * state when detection is unavailable.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { SwitchRow } from '../../kit/controls/switch-row.tsx';
import { GamepadIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { answerOf } from '../../service/client.ts';
import { getApiUsersPresenceActivity } from '../../service/operations/users.ts';
import { ActivityBadge, ActivityIcon } from '../../service/people/activity.tsx';
import { parseMemberActivity, useActivityDetectionStatus, useCurrentActivity } from '../../service/people/presence.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { Section } from '../parts/section.tsx';
import { usePrivacySettings } from '../privacy/privacy-settings.ts';

/** The user's current activity and its visibility to others. The switch saves immediately. */
export function ActivitySection() {
  const { settings, isFetching, save } = usePrivacySettings();
  // The choice being saved, or undefined when the stored setting applies.
  const [pending, setPending] = useState<boolean>();
  // The pending choice comes first, so the switch moves at once instead of waiting for the
  // service. The final true only fills in until the settings have loaded, while the switch is
  // disabled.
  const showActivity = pending ?? settings?.showActivityStatus ?? true;

  const saveActivityVisibility = async (showActivityStatus: boolean) => {
    setPending(showActivityStatus);
    await withToast({ failed: '活动状态设置失败，请稍后重试' }, async () => {
      // The message goes by the record that the save returned, not by the requested value. If the
      // save fails, clearing the pending choice afterwards returns the switch to the stored
      // setting.
      const saved = await save({ showActivityStatus });
      toast('success', saved.showActivityStatus ? '活动状态已对他人可见' : '活动状态已设为仅自己可见');
    });
    // Switched again meanwhile, it shows the later choice, which is still to be saved.
    setPending((now) => (now === showActivityStatus ? undefined : now));
  };

  return (
    <Section title="活动状态" aside={!showActivity && !isFetching && <Tag tone="quiet">仅自己可见</Tag>}>
      <CurrentActivity />
      <SwitchRow
        title="向他人显示活动状态"
        description="关闭后仅自己可见；隐身时不会向他人展示"
        checked={showActivity}
        disabled={!settings || isFetching}
        onChange={saveActivityVisibility}
      />
    </Section>
  );
}

function CurrentActivity() {
  const live = useCurrentActivity();
  const status = useActivityDetectionStatus();
  // Only undefined counts as having no live value. While detection is still running the service
  // isn't asked, as a live value may yet arrive.
  const asksService = live === undefined && status === 'unavailable';
  const last = useQuery({
    queryKey: ['presence-activity'],
    queryFn: async () => parseMemberActivity(await answerOf(getApiUsersPresenceActivity())),
    staleTime: 30_000,
    enabled: asksService,
    meta: { silent: true },
  });
  // A cached answer of the service is ignored as soon as the live value applies again.
  const activity = asksService ? last.data : live;

  // The order of the cases matters. A disabled query without data is also pending, so asksService
  // has to be checked along with isPending, or the syncing text would show while nothing is being
  // fetched. The retry button is left for a failed request to the service.
  const describe = () => {
    if (live === undefined && status === 'detecting') return <Lines first="正在检测活动">正在同步游戏和音乐状态</Lines>;
    if (asksService && last.isPending) return <Lines first="正在同步活动">正在读取最近一次状态</Lines>;
    if (!asksService || !last.isError) return <ActivityBadge activity={activity} />;
    return (
      <Lines first="活动检测暂不可用">
        <button type="button" onClick={() => last.refetch()} className="-my-1 py-1 text-accent hover:underline">
          重新同步
        </button>
      </Lines>
    );
  };

  return (
    <div className="mt-3 mb-1 flex items-center gap-3 rounded-m bg-raised p-3">
      <span className="grid size-12 shrink-0 place-items-center overflow-hidden rounded-m bg-hover text-muted">
        {activity ? <ActivityIcon activity={activity} /> : <GamepadIcon className="size-6 text-faint" />}
      </span>
      {describe()}
    </div>
  );
}

function Lines({ first, children }: { first: string; children: ReactNode }) {
  return (
    <div>
      <p>{first}</p>
      <p className="text-hint text-muted">{children}</p>
    </div>
  );
}
