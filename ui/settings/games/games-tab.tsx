/*
 * Offers two sub-tabs: a searchable grid of cards for the player's game IDs, and a notice for a
 * feature that is still to come. The game list is loaded once through the query and narrowed on
 * each render by the search text, so typing makes no request. Without a search just a few popular
 * games are shown.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { GamepadIcon, RocketIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { recordsOf } from '../../kit/record.ts';
import { GameIdEditorCard } from './game-id-editor-card.tsx';
import { settingsGamesQuery, shownGames } from './settings-games.ts';

const SUB_TABS = [
  { value: 'ids', label: '游戏ID管理' },
  { value: 'accelerate', label: '游戏加速' },
];

export function GamesTab() {
  // Switching the sub-tab unmounts the cards, so a draft that was not saved is lost.
  const [subTab, setSubTab] = useState('ids');
  // Kept here and not in the search box, so the text is still there after a visit to the other
  // sub-tab. A card that the search filters out is unmounted and loses its draft too.
  const [search, setSearch] = useState('');
  const { data, isPending } = useQuery(settingsGamesQuery);
  // The list is also empty while the data is loading, which is why the empty state below waits for
  // isPending to end.
  const games = shownGames(recordsOf(data), search);
  return (
    <>
      <Tabs label="游戏管理" tabs={SUB_TABS} value={subTab} onChange={setSubTab} className="border-line border-b" />
      {subTab === 'accelerate' ? (
        <EmptyState icon={<RocketIcon />} title="游戏加速功能即将上线" className="py-20" />
      ) : (
        <>
          <div className="my-4 flex flex-wrap items-center justify-between gap-3">
            <p className="text-note text-muted">
              <span aria-hidden="true" className="mr-1.5 text-accent">
                ✦
              </span>
              添加游戏ID，可快速与组队队友添加游戏好友
            </p>
            <SearchBox placeholder="搜索游戏..." value={search} onChange={setSearch} className="w-56" />
          </div>
          {isPending && <LoadingState>加载游戏列表...</LoadingState>}
          {!isPending && games.length === 0 && (
            <EmptyState icon={<GamepadIcon />} title={search ? '未找到相关游戏' : '暂无游戏'} className="py-20" />
          )}
          <div className="grid grid-cols-2 gap-3">
            {games.map((game) => (
              <GameIdEditorCard key={game.id ?? game.name} game={game} />
            ))}
          </div>
        </>
      )}
    </>
  );
}
