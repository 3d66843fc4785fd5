import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { OrderIcon, TrophyIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { recordsOf } from '../../kit/record.ts';
import { isSameUser } from '../../service/companion/bounty-rules.ts';
import { SERVICE_GAMES } from '../../service/companion/service-games.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { type BountyTask, toBountyTask } from '../bounties/bounty.ts';
import { BountyCard } from '../bounties/bounty-card.tsx';
import { readBounty, readBountyFor } from '../bounties/bounty-requests.ts';
import { BountyViews } from './bounty-views.tsx';
import {
  BOUNTY_SORT_OPTIONS,
  BOUNTY_TIME_OPTIONS,
  type BountyFilter,
  fetchServiceBounties,
  REWARD_RANGE_OPTIONS,
} from './list-queries.ts';
import { PaneFrame, PaneList, ServiceFilterSelect } from './pane-parts.tsx';
import { type BountyView, useDialogHub } from './use-dialog-hub.ts';
import { useViewer } from './use-viewer.ts';

const GAMES = [{ value: '', label: '全部游戏' }, ...SERVICE_GAMES.map(({ id, name }) => ({ value: id, label: name }))];
const TYPES = ['', '陪玩上分', '技术教学'].map((value) => ({ value, label: value || '全部类型' }));

interface BountiesPaneProps {
  active: boolean;
  requestedId?: number;
  onRequestHandled?: (id: number) => void;
}

export function BountiesPane({ active, requestedId, onRequestHandled }: BountiesPaneProps) {
  const { viewerId, settled } = useViewer();
  const hub = useDialogHub<BountyView>({ active, fades: true });
  const [filter, setFilter] = useState<BountyFilter>({ game: '', rewardRange: '', sort: 'latest', type: '', time: '' });
  const list = useQuery({ ...fetchServiceBounties(filter), enabled: active });
  const [failedId, setFailedId] = useState<number>();
  const [retries, setRetries] = useState(0);

  const field = (name: keyof BountyFilter) => ({
    value: filter[name],
    onChange: (value: string) => setFilter({ ...filter, [name]: value }),
  });

  const openBountyTask = ({ id }: BountyTask, type: 'task' | 'apply' | 'manage') => {
    setFailedId(undefined);
    void hub.openLoaded({
      load: async () => ({ type, task: toBountyTask(await readBountyFor(type, id, viewerId)) }),
      onFailed: () => refreshQueries(['service-bounties'], ['bounty-detail', id]),
    });
  };

  const openRequested = useEffectEvent((id: number, signal: AbortSignal) => {
    setFailedId(undefined);
    void hub.openLoaded({
      async load() {
        const task = toBountyTask(await readBounty(id));
        return { type: isSameUser(viewerId, task.publisherUserId) ? 'manage' : 'task', task };
      },
      onOpened: () => onRequestHandled?.(id),
      // The URL keeps the id, for a retry.
      onFailed: () => setFailedId(id),
      signal,
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of viewer or a retry reloads the bounty.
  useEffect(() => {
    if (!active || !settled || requestedId === undefined) return;
    const request = new AbortController();
    openRequested(requestedId, request.signal);
    return () => request.abort();
  }, [active, settled, requestedId, viewerId, retries]);

  return (
    <PaneFrame
      title="任务悬赏"
      subtitle="海量高价任务，等你来接单"
      buttons={
        <>
          <Button onClick={() => hub.open({ type: 'my-bounties' })}>
            <OrderIcon />
            我的悬赏
          </Button>
          <Button look="primary" onClick={() => hub.open({ type: 'publish' })}>
            <TrophyIcon />
            发布悬赏
          </Button>
        </>
      }
    >
      <MessageLine
        retryText="重试打开悬赏"
        onRetry={failedId !== undefined && failedId === requestedId ? () => setRetries(retries + 1) : undefined}
        className="sticky top-0 z-10 backdrop-blur-xl backdrop-brightness-20"
      >
        {hub.message}
      </MessageLine>
      <div className="flex flex-wrap items-center gap-3">
        <ServiceFilterSelect label="游戏" searchable options={GAMES} {...field('game')} />
        <ServiceFilterSelect label="类型" options={TYPES} {...field('type')} />
        <ServiceFilterSelect label="赏金" options={REWARD_RANGE_OPTIONS} {...field('rewardRange')} />
        <ServiceFilterSelect label="服务时间" options={BOUNTY_TIME_OPTIONS} {...field('time')} />
        <Chips label="任务排序" chips={BOUNTY_SORT_OPTIONS} {...field('sort')} className="ml-auto gap-1.5 *:px-3" />
      </div>
      <PaneList
        query={list}
        loadingText="正在加载悬赏…"
        emptyText="没有符合条件的任务，试试其他筛选条件。"
        className="grid-cols-1"
      >
        {recordsOf(list.data?.list)
          .map(toBountyTask)
          .map((task) => (
            <BountyCard
              key={task.id}
              task={task}
              viewerId={viewerId}
              onDetail={() => openBountyTask(task, 'task')}
              onOrder={() => openBountyTask(task, isSameUser(viewerId, task.publisherUserId) ? 'manage' : 'apply')}
            />
          ))}
      </PaneList>
      {hub.view && (
        <BountyViews view={hub.view} hub={hub} viewerId={viewerId} onApply={(task) => openBountyTask(task, 'apply')} />
      )}
    </PaneFrame>
  );
}
