/*
 * Lets a companion pick which games to offer and which one is being edited. Chosen games appear as
 * tags, and a popup lists the rest of a catalogue that merges the built-in games with the official
 * ones from a query. Names are compared in normalised form, while the callbacks receive the names
 * as displayed. The parent owns the list and the active game; clicking a tag and adding a game
 * both go through `onChoose`.
 */
import { useQuery } from '@tanstack/react-query';
import { memo, useLayoutEffect, useRef } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { PlusIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Floating, type FloatingProps } from '../../../kit/layers/floating.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { trimmedText } from '../../../kit/record.ts';
import { normalizeCompanionGameName, SERVICE_GAMES } from '../../../service/companion/service-games.ts';
import { officialGamesQuery } from '../../../service/first-screen.ts';
import type { Game } from '../../../service/game.ts';
import { avatarUrl } from '../../../service/pictures/cdn-url.ts';
import { RemovableTag } from '../../parts/removable-tag.tsx';

/**
 * The button's title below spells out this number, so the two must change together.
 */
const MOST_GAMES = 20;

interface CatalogueGame {
  name: string;
  icon?: string;
}

/** The built-in games and then the official ones, each once, by their normalised names. */
function catalogueOf(official: readonly Game[] = []): Map<string, CatalogueGame> {
  // Trimming can leave an empty name, which `catalogueOf` skips if its key comes out empty too. A
  // missing icon stays falsy instead of being made into a URL.
  const further = official.map(({ name, icon_url }) => ({
    name: trimmedText(name),
    icon: icon_url && avatarUrl(icon_url),
  }));
  // A Map keeps insertion order, so the built-in games come first in the popup. The first entry
  // for a key also wins: an official game whose normalised name matches a built-in one is dropped,
  // along with its icon.
  const catalogue = new Map<string, CatalogueGame>();
  for (const game of [...SERVICE_GAMES, ...further]) {
    const key = normalizeCompanionGameName(game.name);
    if (key && !catalogue.has(key)) catalogue.set(key, game);
  }
  return catalogue;
}

/**
 * Built once at load, from the built-in games alone. It tells the picker whether a chosen game
 * needs the official list.
 */
const BUILT_IN = catalogueOf();

interface CompanionGamePickerProps {
  /** Game names. */
  games: readonly string[];
  active: string;
  disabled: boolean;
  /**
   * Receives a game that is already chosen as well as a new one, so the parent must handle both.
   */
  onChoose: (game: string) => void;
  /**
   * Without it no tag can be removed. Even with it, the last remaining game has no remove button,
   * so the list can't be emptied here.
   */
  onRemove?: (game: string) => void;
}

/**
 * `memo` helps only while the parent passes the same `games` array and the same callbacks between
 * renders.
 */
export const CompanionGamePicker = memo(({ games, active, disabled, onChoose, onRemove }: CompanionGamePickerProps) => {
  const popup = usePopup();
  const full = games.length >= MOST_GAMES;
  // Closes the popup when the picker is disabled or the limit is reached while it is open, as the
  // button that toggles it is disabled then too.
  if (popup.anchor && (disabled || full)) popup.close();
  const chosen = games.map(normalizeCompanionGameName);
  // The official games are requested only when they are of use: while the popup is open, or when a
  // chosen game isn't built in and its icon can come only from them. A companion with only
  // built-in games causes no request until the popup opens.
  const official = useQuery({
    ...officialGamesQuery,
    enabled: Boolean(popup.anchor) || chosen.some((key) => !BUILT_IN.has(key)),
  });
  const catalogue = catalogueOf(official.data);
  // Returning an empty array from `flatMap` drops the game, so this filters out the chosen ones
  // and unwraps the map entries in a single pass.
  const options = [...catalogue].flatMap(([key, game]) => (chosen.includes(key) ? [] : game));
  // A failed query keeps its error while it is being fetched again, so the check on `isFetching`
  // hides the retry button during a retry.
  const failed = official.isError && !official.isFetching;
  const add = (game: string) => {
    onChoose(game);
    popup.close();
  };
  return (
    // `isolate` keeps the twenty games from being repainted on every keystroke beside them.
    <div className="isolate flex flex-wrap gap-2">
      {games.map((game) => (
        <RemovableTag
          key={game}
          remove={
            onRemove && games.length > 1
              ? { label: `移除${game}`, title: `移除${game}服务`, disabled, onClick: () => onRemove(game) }
              : undefined
          }
        >
          <button
            type="button"
            aria-pressed={game === active}
            title={`编辑${game}`}
            disabled={disabled}
            onClick={() => onChoose(game)}
            className="flex h-full min-w-0 items-center gap-2 disabled:opacity-45"
          >
            <GameLabel name={game} icon={catalogue.get(normalizeCompanionGameName(game))?.icon} />
          </button>
        </RemovableTag>
      ))}
      <Button
        look="ghost"
        title={full ? '最多添加20款游戏' : '添加游戏'}
        aria-expanded={Boolean(popup.anchor)}
        disabled={disabled || full}
        onClick={popup.toggle}
        className="border border-dashed border-faint/50 px-3 text-note"
      >
        <PlusIcon className="size-4" />
        添加游戏
      </Button>
      {popup.anchor && (
        <AddPanel anchor={popup.anchor} options={options} onAdd={add} onClose={popup.close}>
          {official.isLoading && <p role="status">正在加载更多游戏…</p>}
          {failed && (
            <Button size="s" onClick={() => official.refetch()}>
              更多游戏加载失败，点击重试
            </Button>
          )}
          {options.length === 0 && !official.isLoading && !failed && <p>已添加全部游戏</p>}
        </AddPanel>
      )}
    </div>
  );
});

interface AddPanelProps extends Pick<FloatingProps, 'anchor' | 'onClose' | 'children'> {
  options: CatalogueGame[];
  onAdd: (game: string) => void;
}

/**
 * `anchor` and `onClose` pass straight on to `Floating`. The children are the status lines under
 * the list, whose box disappears when they render nothing.
 */
function AddPanel({ options, onAdd, children, ...panel }: AddPanelProps) {
  const list = useRef<HTMLDivElement>(null);
  // Moves the focus to the first game before the browser paints. It runs only on mount, so
  // official games that arrive later don't pull the focus away; with no options there is no button
  // and nothing happens.
  useLayoutEffect(() => list.current?.querySelector('button')?.focus(), []);
  return (
    <Floating
      {...panel}
      role="dialog"
      aria-label="添加游戏"
      side="bottom"
      align="start"
      gap={4}
      className="w-100 p-1.5"
    >
      <div ref={list} className="grid max-h-72 grid-cols-2 overflow-y-auto">
        {options.map((game) => (
          <button
            key={game.name}
            type="button"
            aria-label={`添加${game.name}`}
            onClick={() => onAdd(game.name)}
            className="flex h-9 items-center gap-2 rounded-s px-2.5 outline-none hover:bg-hover focus-visible:bg-hover"
          >
            <GameLabel {...game} />
          </button>
        ))}
      </div>
      <div className="p-3 text-center text-note text-faint empty:hidden">{children}</div>
    </Floating>
  );
}

/**
 * Spreading the name splits it by code points, so an initial outside the basic plane, such as an
 * emoji, isn't cut in half. The initial is the fallback for the picture and is hidden from screen
 * readers, as the name follows it.
 */
function GameLabel({ name, icon }: CatalogueGame) {
  const initial = (
    <span aria-hidden="true" className="grid size-5 shrink-0 place-items-center rounded-[22%] bg-window text-[11px]">
      {[...name][0]}
    </span>
  );
  return (
    <>
      <Picture src={icon} fallback={initial} className="size-5 shrink-0 rounded-[22%] object-cover" />
      <span className="truncate">{name}</span>
    </>
  );
}
