import { useQuery } from '@tanstack/react-query';
import { memo, useEffect, useEffectEvent, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { pageCount } from '../../kit/controls/pager.tsx';
import { Switch } from '../../kit/controls/switch.tsx';
import { ClockIcon, GridIcon, OrderIcon, RefreshIcon, ShieldCheckIcon, UsersIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { recordsOf } from '../../kit/record.ts';
import { isSameUser } from '../../service/companion/bounty-rules.ts';
import { type CompanionProfile, companionRead, type PagedList } from '../../service/companion/companion.ts';
import {
  type CompanionPerson,
  mergeCompanionPerson,
  toCompanionPerson,
} from '../../service/companion/companion-person.ts';
import { SERVICE_GAMES } from '../../service/companion/service-games.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { getToken } from '../../service/session/tokens.ts';
import { CompanionCard, type CompanionCardProps } from '../companions/companion-card.tsx';
import { hasAccount } from '../companions/person-marks.tsx';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';
import { useCompanionRole } from './companion-role.ts';
import { CompanionDetails, CompanionViews } from './companion-views.tsx';
import { COMPANION_SORT_OPTIONS, type CompanionFilter, fetchServiceCoaches, PAGE_SIZE } from './list-queries.ts';
import { MoreGameCategories } from './more-game-categories.tsx';
import { PaneFrame, PaneList, ServiceFilterSelect } from './pane-parts.tsx';
import { type CompanionView, useDialogHub } from './use-dialog-hub.ts';
import { useViewer } from './use-viewer.ts';

const GENDERS = [
  { value: '', label: '推荐' },
  { value: 'male', label: '男生' },
  { value: 'female', label: '女生' },
];

const GAME_CHIPS = [{ id: '', name: '全部' }, ...SERVICE_GAMES].map(({ id, name }) => ({
  value: id,
  label: (
    <>
      {id ? <ServiceGameIcon game={id} named={false} className="-ml-1 size-4.5" /> : <GridIcon className="size-4" />}
      {name}
    </>
  ),
}));

/** Fetches the profile, and loads the detail view's code in parallel. */
async function readCompanion(id: number): Promise<CompanionProfile> {
  const [profile] = await Promise.all([companionRead<CompanionProfile>(`/api/coaches/${id}`), CompanionDetails.load()]);
  return profile;
}

const withPeople = ({ list, total }: PagedList<CompanionProfile>) => ({
  people: recordsOf(list).map(toCompanionPerson),
  total,
});

type CardAction = 'detail' | 'order' | 'chat' | 'manage';

interface ListedCardProps extends Pick<CompanionCardProps, 'person' | 'isOwner' | 'active'> {
  onAction: (action: CardAction, person: CompanionPerson) => void;
}

/** Memoised, so that a poll or a dialog doesn't re-render unchanged cards. */
const ListedCard = memo(({ onAction, ...card }: ListedCardProps) => (
  <CompanionCard
    {...card}
    onDetail={() => onAction('detail', card.person)}
    onOrder={() => onAction('order', card.person)}
    onChat={() => onAction('chat', card.person)}
    onManage={() => onAction('manage', card.person)}
  />
));

interface CompanionsPaneProps {
  active: boolean;
  requestedId?: number;
  onRequestHandled?: (id: number) => void;
}

export function CompanionsPane({ active, requestedId, onRequestHandled }: CompanionsPaneProps) {
  const { viewerId } = useViewer();
  const hub = useDialogHub<CompanionView>({ active });
  const role = useCompanionRole(hub, active);
  const [filter, setFilter] = useState<CompanionFilter>({
    game: '',
    gender: '',
    sort: 'latest',
    onlineFirst: true,
    page: 1,
  });
  const list = useQuery({ ...fetchServiceCoaches(filter), enabled: active, select: withPeople });
  const total = list.data?.total;
  const pages = pageCount(total, PAGE_SIZE);
  // The list has shrunk and the chosen page no longer exists.
  if (list.data && !list.isFetching && filter.page > pages) setFilter({ ...filter, page: 1 });

  const narrow = (change: Partial<CompanionFilter>) => setFilter({ ...filter, ...change, page: 1 });
  const showOthers = () =>
    pages === 1 ? void list.refetch() : setFilter({ ...filter, page: (filter.page % pages) + 1 });

  const openCompanionPerson = (listed: CompanionPerson, ordering = false) =>
    void hub.openLoaded({
      async load(turn) {
        const fresh = await readCompanion(listed.id);
        if (turn.stale) return;
        if (ordering && isSameUser(viewerId, fresh.user_id)) return void role.openCompanionRoleView();
        const person = mergeCompanionPerson(listed, fresh);
        const game = person.games.find((id) => id === filter.game) ?? person.games[0];
        return { type: 'person', person, ordering, selection: game ? { game, service: '', hours: 1 } : undefined };
      },
      onFailed: () => refreshQueries(['service-coaches']),
    });

  const chatWith = (person: CompanionPerson) => {
    if (!getToken()) hub.setMessage('请先登录后发起私聊');
    else if (!hasAccount(person)) hub.setMessage('账号资料暂未同步，暂时无法发起私聊');
    else if (isSameUser(viewerId, person.userId)) hub.setMessage('不能给自己发送私聊');
    else openCompanionPerson(person);
  };

  const onManage = useStable(role.openCompanionRoleView);
  const onClose = useStable(hub.close);
  const onCardAction = useStable((action: CardAction, person: CompanionPerson) => {
    if (action === 'manage') role.openCompanionRoleView();
    else if (action === 'chat') chatWith(person);
    else openCompanionPerson(person, action === 'order');
  });

  const openRequested = useEffectEvent(async (id: number, signal: AbortSignal) => {
    await hub.openLoaded({
      load: async () => ({ type: 'person', person: toCompanionPerson(await readCompanion(id)) }),
      signal,
    });
    if (!signal.aborted) onRequestHandled?.(id);
  });
  useEffect(() => {
    if (!active || requestedId === undefined) return;
    const request = new AbortController();
    void openRequested(requestedId, request.signal);
    return () => request.abort();
  }, [active, requestedId]);

  return (
    <PaneFrame
      title="陪玩服务"
      subtitle="找大神陪你玩游戏，上分更轻松"
      buttons={
        <>
          <Summary total={total} />
          <Button onClick={() => hub.open({ type: 'my-orders' })}>
            <OrderIcon />
            我的订单
          </Button>
          <Button look="primary" disabled={role.loading} onClick={role.openCompanionRoleView}>
            <UsersIcon />
            {role.label}
          </Button>
        </>
      }
    >
      <MessageLine className="sticky top-0 z-10 backdrop-blur-xl backdrop-brightness-20">{hub.message}</MessageLine>
      <div className="flex flex-wrap gap-2">
        <Chips label="游戏分类" chips={GAME_CHIPS} value={filter.game} onChange={(game) => narrow({ game })} />
        <MoreGameCategories value={filter.game} onChange={(game) => narrow({ game })} />
      </div>
      <div className="flex items-center gap-5">
        <ServiceFilterSelect
          label="性别"
          options={GENDERS}
          value={filter.gender}
          onChange={(gender) => narrow({ gender })}
        />
        <ServiceFilterSelect
          label="排序"
          options={COMPANION_SORT_OPTIONS}
          value={filter.sort}
          onChange={(sort) => narrow({ sort })}
        />
        <span className="flex items-center gap-2 text-note text-muted">
          在线优先
          <Switch label="在线优先" checked={filter.onlineFirst} onChange={(onlineFirst) => narrow({ onlineFirst })} />
        </span>
        <Button
          look="ghost"
          size="s"
          aria-label="换一批陪玩"
          disabled={list.isFetching || !total}
          onClick={showOthers}
          className="ml-auto"
        >
          <RefreshIcon />
          换一批
        </Button>
      </div>
      <PaneList
        query={list}
        loadingText="正在加载陪玩资料…"
        emptyText="没有符合条件的战友，试试其他筛选条件。"
        className="grid-cols-[repeat(auto-fill,minmax(220px,1fr))]"
      >
        {(list.data?.people ?? []).map((person) => (
          <ListedCard
            key={person.id}
            person={person}
            active={active}
            isOwner={isSameUser(viewerId, person.userId)}
            onAction={onCardAction}
          />
        ))}
      </PaneList>
      {hub.view && <CompanionViews view={hub.view} viewerId={viewerId} onManage={onManage} onClose={onClose} />}
    </PaneFrame>
  );
}

function Summary({ total }: { total: number | undefined }) {
  return (
    <ul className="mr-3 flex shrink-0 gap-4 text-hint text-muted *:flex *:items-center *:gap-1 [&_svg]:size-3.5">
      <li>
        <b className="font-semibold text-text">{total ?? '—'}</b> 位战友
      </li>
      <li>
        <ClockIcon />
        完成订单后可评价
      </li>
      <li>
        <ShieldCheckIcon />
        平台担保
      </li>
    </ul>
  );
}
