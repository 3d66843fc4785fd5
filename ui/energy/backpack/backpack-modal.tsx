/*
 * Shows the user's backpack in a panel with tabs and a search box above a grid of cards, and the
 * points balance in the header. The fetched list yields the tabs and, once filtered, the cards. A
 * card's click goes to useItemAction, whose refetch brings the changed list back through the same
 * query. BackpackModal holds the filters and the action, while Panel draws the frame and holds the
 * open state of the detail dialog, which is lost when the backpack closes.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { BackpackIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { stopBubbling, useLayer } from '../../kit/layers/layer.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { listOf } from '../../kit/record.ts';
import { backpackQuery } from '../../service/points/backpack.ts';
import { useUser } from '../../service/session/current-user.ts';
import { ALL_CATEGORIES, categoryTabs } from '../category-tabs.ts';
import { EnergyIcon } from '../energy-icon.tsx';
import { categoryOf, filterBackpack } from './backpack-item.ts';
import { BackpackItemCard } from './backpack-item-card.tsx';
import { useItemAction } from './use-item-action.ts';

/**
 * The dynamic import keeps the dialog's code out of the backpack's own module.
 */
const EnergyDetailDialog = onDemand(async () => (await import('./energy-detail-dialog.tsx')).EnergyDetailDialog);

export interface BackpackModalProps {
  open: boolean;
  onClose: () => void;
}

/** The tab, the search text and the error line persist across openings. */
export function BackpackModal({ open, onClose }: BackpackModalProps) {
  const { data: user } = useUser();
  // Nothing is requested while the backpack is closed, although the hook still runs.
  const { data, isPending, isError, refetch } = useQuery({ ...backpackQuery, enabled: open });
  const action = useItemAction(user?.id);
  const [category, setCategory] = useState(ALL_CATEGORIES);
  const [search, setSearch] = useState('');
  // Has to stay below the hooks, because React needs the same hooks in the same order on each
  // render, also while closed.
  if (!open) return null;

  // This also runs before any data has arrived, and the tabs map over the result at once, so it
  // must be an array even then.
  const items = listOf(data);
  // Pending and failure are tested before the count, or a list that hasn't loaded would look like
  // an empty backpack. A failed refetch sets isError too, so the retry screen then replaces cards
  // that were already shown. A filter without matches gives the same empty state as a backpack
  // without items.
  const body = () => {
    if (isPending) return <LoadingState className="h-4/5">加载中</LoadingState>;
    if (isError) return <FailedState title="背包加载失败" onRetry={refetch} className="h-4/5" />;
    const shown = filterBackpack(items, category, search);
    if (shown.length === 0) return <EmptyState icon={<BackpackIcon />} title="暂无可用物品" className="h-4/5" />;
    return (
      <ul className="grid grid-cols-4 gap-4 pb-8">
        {shown.map((item, place) => (
          <BackpackItemCard
            key={item.id ?? `place-${place}`}
            item={item}
            pending={action.isPending(item)}
            onAction={action.act}
          />
        ))}
      </ul>
    );
  };

  // The tabs are built from the whole list and not from the filtered one, so a search doesn't
  // remove tabs.
  return (
    <Panel points={user?.points} onClose={onClose}>
      <div className="flex items-center justify-between gap-4">
        <Chips
          label="物品分类"
          chips={categoryTabs(items.map(categoryOf))}
          value={category}
          onChange={setCategory}
          className="-m-1 max-w-190 min-w-0 flex-nowrap overflow-x-auto p-1 [scrollbar-width:none]"
        />
        <SearchBox placeholder="搜索我的物品" value={search} onChange={setSearch} className="w-60 shrink-0 bg-raised" />
      </div>
      <MessageLine>{action.error}</MessageLine>
      <div className="min-h-0 grow overflow-y-auto [scrollbar-width:none]">{body()}</div>
    </Panel>
  );
}

/**
 * The balance reads 0 until the user's points are known.
 */
function Panel({ points = 0, onClose, children }: { points?: number; onClose: () => void; children: ReactNode }) {
  const panel = useRef<HTMLDivElement>(null);
  const [detailOpen, setDetailOpen] = useState(false);
  useLayer(panel, {});
  // The portal places the panel directly in the body, outside the markup of its parents, so they
  // can't clip it. React still bubbles events along the component tree, hence the stopBubbling
  // props on the root.
  return createPortal(
    <div
      ref={panel}
      role="dialog"
      aria-label="我的背包"
      tabIndex={-1}
      {...stopBubbling}
      className="fixed inset-x-0 top-12 bottom-0 z-40 bg-window px-14 outline-none transition-[translate] duration-300 ease-out starting:translate-y-full"
    >
      <div className="mx-auto flex h-full max-w-275 flex-col gap-5 pt-9">
        <div className="relative flex items-center justify-between">
          <h2 className="text-hero font-bold">我的背包</h2>
          <Button round onClick={() => setDetailOpen(true)} className="bg-raised">
            <span className="font-normal text-muted">余额：</span>
            <EnergyIcon size={18} />
            <b className="tabular-nums">{points}</b>
          </Button>
          <CloseButton round onClick={onClose} className="absolute -right-12 size-9 border border-line" />
        </div>
        {children}
      </div>
      <EnergyDetailDialog open={detailOpen} onClose={() => setDetailOpen(false)} />
    </div>,
    document.body,
  );
}
