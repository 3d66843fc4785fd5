/*
 * Shows the daily tasks in a panel and carries out what their buttons ask for. Until the first
 * response, default tasks stand in with disabled buttons. A press on a card comes back to `act`,
 * which either claims the reward or closes the station and opens the task's page.
 */
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { recordsOf } from '../../kit/record.ts';
import { useRouter } from '../../kit/router.ts';
import { toast } from '../../service/window/toast-store.ts';
import { stationImage } from '../images.ts';
import { DEFAULT_ENERGY_TASKS, type ShownTask, shownTask } from './daily-task.ts';
import { EnergyTaskCard } from './energy-task-card.tsx';
import { useDailyTasks, useTaskClaim } from './task-queries.ts';

/** `onNavigate` is called just before a task leads to another page. */
export function EnergyDailyTasks({ onNavigate }: { onNavigate: () => void }) {
  return (
    <section
      aria-label="日常任务"
      className="flex h-58 flex-col rounded-l bg-panel/85 px-6 pb-3 inset-ring inset-ring-white/6"
    >
      <div className="flex h-10 shrink-0 items-center gap-1">
        <h2 className="mr-2 text-title font-semibold">日常任务</h2>
        <Picture src={stationImage('icon-refresh.svg')} loading="eager" className="size-3.5 opacity-60" />
        <p className="text-hint text-faint">每日任务00:00刷新</p>
      </div>
      <Tasks onNavigate={onNavigate} />
    </section>
  );
}

/**
 * Kept apart from the frame, so the heading stays in place whether the tasks fail, are empty or
 * load.
 */
function Tasks({ onNavigate }: { onNavigate: () => void }) {
  const router = useRouter();
  const { data, isPending, isFetching, errorUpdatedAt, dataUpdatedAt, refetch } = useDailyTasks();
  const { claim, claimingId } = useTaskClaim();

  // Not `isError`, which a query without data clears as soon as it refetches.
  if (errorUpdatedAt > dataUpdatedAt) {
    // Reached when the latest attempt failed, even if older tasks are still cached. It stays up
    // during a retry, with the button showing progress, until a newer success.
    return (
      <FailedState
        title="每日任务加载失败，请检查网络后重试"
        onRetry={refetch}
        retryText={isFetching ? '正在重试...' : '重新加载'}
        retrying={isFetching}
        className="grow"
      />
    );
  }
  // Defaults appear only while pending; a response without tasks leads to the empty state instead.
  const tasks = isPending ? DEFAULT_ENERGY_TASKS : recordsOf(data?.data?.tasks).map(shownTask);
  if (tasks.length === 0) return <EmptyState title="暂无每日任务" className="grow" />;

  const act = ({ id, reward, status, path }: ShownTask, centre: { x: number; y: number }) => {
    // The button's centre is passed on as the starting point of the reward animation.
    if (status === 'claimable') return claim({ id, reward, startX: centre.x, startY: centre.y });
    if (!path) return toast('info', '任务暂不可跳转');
    // The station closes even if the task's page is already open beneath it; only the push is
    // skipped then.
    onNavigate();
    if (router.get().address !== path) void router.push(path);
  };

  // A task with an empty id falls back on its position as the key.
  return (
    <ul className="flex justify-between gap-3.5 overflow-clip">
      {tasks.map((task, place) => (
        <EnergyTaskCard
          key={task.id || place}
          task={task}
          disabled={isPending}
          running={task.id === claimingId}
          onAction={act}
        />
      ))}
    </ul>
  );
}
