/*
 * Shows the chosen games as removable tags and offers the remaining ones in a searchable popup.
 * The parent owns the selection and changes it through one toggle callback, used both for removing
 * a tag and for adding a game. The popup's anchor decides whether the search is mounted, so its
 * text and highlight start afresh each time it opens. Inside the popup, typing narrows the list,
 * and the pointer and the arrow keys share one highlight.
 */
import { type KeyboardEvent, useId, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { ChevronDownIcon, PlusIcon } from '../../kit/display/icons.ts';
import { Floating } from '../../kit/layers/floating.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import { SERVICE_GAMES, serviceGameName } from '../../service/companion/service-games.ts';
import { RemovableTag } from '../parts/removable-tag.tsx';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';

interface ServiceGamePickerProps {
  /** Ids of `SERVICE_GAMES`. */
  selected: readonly string[];
  /**
   * Adds an unselected id and removes a selected one; the picker relies on the parent to pass the
   * changed `selected` back.
   */
  onToggle: (id: string) => void;
}

export function ServiceGamePicker({ selected, onToggle }: ServiceGamePickerProps) {
  const popup = usePopup();
  // The last remaining tag can't be removed: its button is disabled and its title explains why.
  // With two games both can be removed, until one of them is gone.
  const isOnly = selected.length === 1;
  // The list offers just unselected games, so toggling from here adds one. The popup closes after
  // each pick; adding two games means opening it twice.
  const pick = (id: string) => {
    onToggle(id);
    popup.close();
  };
  return (
    <div className="flex flex-wrap gap-2">
      {selected.map((id) => {
        const label = `移除${serviceGameName(id)}`;
        const title = isOnly ? '至少保留一款游戏' : label;
        return (
          <RemovableTag key={id} remove={{ label, title, disabled: isOnly, onClick: () => onToggle(id) }}>
            <ServiceGameIcon game={id} named={false} />
            {serviceGameName(id)}
          </RemovableTag>
        );
      })}
      <Button
        look="ghost"
        aria-haspopup="listbox"
        aria-expanded={Boolean(popup.anchor)}
        onClick={popup.toggle}
        className="border border-dashed border-faint/50 px-3 text-note"
      >
        <PlusIcon className="size-4" />
        添加游戏
        <ChevronDownIcon className={`size-4 ${popup.anchor ? 'rotate-180' : ''}`} />
      </Button>
      {popup.anchor && (
        <Floating
          anchor={popup.anchor}
          onClose={popup.close}
          side="bottom"
          align="start"
          gap={4}
          className="w-60 p-1.5"
        >
          <GameSearch selected={selected} onToggle={pick} />
        </Floating>
      )}
    </div>
  );
}

/** The focus stays in the search field; the arrow keys move a highlight through the list. */
function GameSearch({ selected, onToggle }: ServiceGamePickerProps) {
  // Prefix for the option ids, so that `aria-activedescendant` can point at the highlighted option
  // while the focus stays in the field.
  const listId = useId();
  const [search, setSearch] = useState('');
  // An index into the filtered `games`, not into `SERVICE_GAMES`. It goes back to 0 whenever the
  // text changes, as the old index could lie beyond a shorter list.
  const [highlight, setHighlight] = useState(0);
  const wanted = search.trim().toLowerCase();
  // Blank text matches every name, since each string includes the empty one; the list then holds
  // all games not yet selected.
  const games = SERVICE_GAMES.filter(({ id, name }) => !selected.includes(id) && name.toLowerCase().includes(wanted));
  const highlighted = games[highlight];

  const onKeyDown = (event: KeyboardEvent) => {
    // While an input method is composing, Enter and the arrows belong to it, so Enter mustn't pick
    // a game. Without a match nothing is highlighted, which also keeps the modulo below from
    // dividing by zero.
    if (event.nativeEvent.isComposing || !highlighted) return;
    if (event.key === 'Enter') onToggle(highlighted.id);
    else if (event.key === 'ArrowDown') setHighlight((highlight + 1) % games.length);
    else if (event.key === 'ArrowUp') setHighlight((highlight || games.length) - 1);
    else return;
    // Reached just for the three handled keys, so the arrows don't move the text cursor; other
    // keys keep their normal effect.
    event.preventDefault();
  };

  return (
    <>
      <SearchBox
        autoFocus
        role="combobox"
        aria-label="搜索擅长游戏"
        aria-expanded
        aria-controls={listId}
        aria-activedescendant={highlighted && listId + highlighted.id}
        placeholder="搜索游戏"
        value={search}
        onChange={(text) => {
          setSearch(text);
          setHighlight(0);
        }}
        onKeyDown={onKeyDown}
        className="m-1 mb-1.5"
      />
      <div id={listId} role="listbox" aria-label="可添加的游戏">
        {games.map(({ id, name }, index) => (
          <button
            key={id}
            id={listId + id}
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={index === highlight}
            onPointerMove={() => setHighlight(index)}
            onClick={() => onToggle(id)}
            className="flex h-9 w-full items-center gap-2 rounded-s px-2.5 aria-selected:bg-hover"
          >
            <ServiceGameIcon game={id} named={false} />
            {name}
          </button>
        ))}
      </div>
      {games.length === 0 && (
        <p role="status" className="py-5 text-center text-note text-faint">
          {search ? '没有找到匹配的游戏' : '已添加全部游戏'}
        </p>
      )}
    </>
  );
}
