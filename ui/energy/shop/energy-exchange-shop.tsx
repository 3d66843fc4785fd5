/*
 * Shows the shop as a grid of item cards below a pinned header with categories, filters and a
 * search box. Pages of items come from `useShopItems`; filtering and sorting happen here, over the
 * items loaded so far. A click on a card stores its item in `openItem`, which opens the purchase
 * dialog, and closing clears it. The row under the grid asks for further pages as the user
 * scrolls.
 */
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ListEndMarker } from '../../kit/display/list-end-marker.tsx';
import { useScrolledIntoView } from '../../kit/hooks/use-scrolled-into-view.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { listOf } from '../../kit/record.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { useUser } from '../../service/session/current-user.ts';
import { categoryTabs } from '../category-tabs.ts';
import { ChoiceMenu } from '../choice-menu.tsx';
import { filterShopItems, NO_FILTER, SHOP_FILTERS, type ShopFilter } from './shop-filters.ts';
import type { ShopItemView } from './shop-item.ts';
import { ShopItemCard } from './shop-item-card.tsx';
import { useShopItems } from './shop-queries.ts';

/**
 * The dialog comes through a dynamic `import()`, so this module has no static dependency on it.
 */
const ExchangeDetailModal = onDemand(async () => (await import('./exchange-detail-modal.tsx')).ExchangeDetailModal);

/** `stickyTopExtra` renders at the top of the sticky header. */
export function EnergyExchangeShop({ stickyTopExtra }: { stickyTopExtra?: ReactNode }) {
  const avatar = avatarUrl(useUser().data?.avatar);
  const list = useShopItems();
  const [filter, setFilter] = useState(NO_FILTER);
  // Both the dialog's content and its open state: `undefined` means closed.
  const [openItem, setOpenItem] = useState<ShopItemView>();
  // Merges one change into the current filter, so choosing a category keeps the search text, range
  // and order.
  const change = (part: Partial<ShopFilter>) => setFilter({ ...filter, ...part });
  // The category chips are built from this unfiltered list. Built from `shown`, they would lose
  // the other categories as soon as one is chosen.
  const items = listOf(list.data);
  const shown = filterShopItems(items, filter);

  return (
    // At least as high as the window, so that a filter which leaves few items doesn't move the pinned header.
    <section aria-label="能量兑换" className="min-h-[calc(100vh-48px)]">
      <div className="sticky top-12 z-1 bg-black pb-3">
        {stickyTopExtra}
        <h2 className="text-title font-semibold">能量兑换</h2>
        <div className="mt-2 flex items-start gap-2">
          <Chips
            label="商品分类"
            chips={categoryTabs(items.map((item) => ({ value: item.itemTypeCode, label: item.itemTypeName })))}
            value={filter.category}
            onChange={(category) => change({ category })}
            className="min-w-0 grow py-px"
          />
          {SHOP_FILTERS.map(({ id, label, options }) => (
            <ChoiceMenu<string>
              key={id}
              text={options.find((option) => option.id !== 'default' && option.id === filter[id])?.label ?? label}
              minWidth={124}
              options={options}
              selected={filter[id]}
              onChoose={(option) => change({ [id]: option })}
            />
          ))}
          <SearchBox
            placeholder="搜索商品名称"
            value={filter.search}
            onChange={(search) => change({ search })}
            className="w-52 shrink-0 bg-raised"
          />
        </div>
      </div>
      <div className="isolate grid grid-cols-[repeat(auto-fill,minmax(210px,1fr))] gap-3">
        {shown.map((item) => (
          <ShopItemCard key={item.key} item={item} avatar={avatar} onOpen={setOpenItem} />
        ))}
      </div>
      {shown.length === 0 && list.isSuccess && <EmptyState title="暂无可兑换商品" className="pt-16" />}
      <Sentinel list={list} />
      <ExchangeDetailModal
        open={openItem !== undefined}
        item={openItem}
        avatar={avatar}
        onClose={() => setOpenItem(undefined)}
      />
    </section>
  );
}

/** The row below the grid, which loads the next page as it nears the viewport. After a failure it offers a retry. */
function Sentinel({ list }: { list: ReturnType<typeof useShopItems> }) {
  // Loading stops during any fetch, and after an error too, so that a failing request isn't
  // repeated for as long as the row stays near the viewport. `dataUpdatedAt` changes with new data
  // even if the row hasn't moved, as when the filter hides every item of the new page.
  // `cancelRefetch: false` leaves a fetch that is already running alone.
  const marker = useScrolledIntoView(() => list.fetchNextPage({ cancelRefetch: false }), {
    margin: 200,
    enabled: list.hasNextPage && !list.isFetching && !list.isError,
    renewOn: list.dataUpdatedAt,
  });
  // The error is checked before the end marker is shown: a failed first load has no next page
  // either and would otherwise look like the end of the list.
  const status = () => {
    if (list.isPending || list.isFetchingNextPage) return '加载中...';
    if (!list.isError) return list.hasNextPage ? '滚动加载更多' : <ListEndMarker />;
    // `refetch` loads the list again rather than only the next page. Its success clears `isError`,
    // which enables loading by scrolling again.
    return (
      <Button size="s" look="ghost" onClick={() => list.refetch()}>
        加载失败，点击重试
      </Button>
    );
  };
  return (
    <div ref={marker} className="grid h-20 place-items-center text-hint text-faint">
      {status()}
    </div>
  );
}
