/*
 * Shows one game with the player's ID for it, either as a button with the saved value or as an
 * input with a save button. The saved value and the draft together decide which of the two is
 * shown. Clicking the value copies it into the draft; saving writes the draft to the stored
 * preferences and returns to the button. The card keeps its own copy of the saved value, so it
 * changes without reading the store again.
 */
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { textOf } from '../../kit/record.ts';
import type { Game } from '../../service/game.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { getGameIds, saveGameId } from '../../service/preferences/game-ids.ts';
import { toast } from '../../service/window/toast-store.ts';

const iconOf = (game: Game) => game.icon_url || game.icon;

export function GameIdEditorCard({ game }: { game: Game }) {
  const gameId = game.id ?? 0;
  const gameName = textOf(game.name);
  // The store is read once, when the card is mounted. A change made elsewhere shows up after the
  // card is mounted again.
  const [saved, setSaved] = useState(() => getGameIds().find((entry) => entry.gameId === gameId)?.value);
  // Undefined means that nothing is being edited, while an empty string is an input that the user
  // has cleared.
  const [draft, setDraft] = useState<string>();
  // With "abc" saved and no draft the button is shown. A click makes the draft "abc" and brings
  // the input, which stays even when the text is deleted.
  const showsInput = !saved || draft !== undefined;

  const input = useRef<HTMLInputElement>(null);
  // When several cards without a value are mounted together, the first one takes the focus; the
  // others then find an input focused and leave it there. After a click on a saved value no input
  // has the focus, so the new one gets it.
  useEffect(() => {
    // A card that appears as a search result must not steal the focus from the search box.
    if (showsInput && !(document.activeElement instanceof HTMLInputElement))
      input.current?.focus({ preventScroll: true });
  }, [showsInput]);

  const save = (event: FormEvent) => {
    event.preventDefault();
    const value = draft?.trim();
    // A draft that is missing or holds only spaces is not saved: the input stays and the stored
    // value is unchanged.
    if (!value) return;
    saveGameId({ gameId, gameName, gameIcon: iconOf(game), value });
    setSaved(value);
    // Ends the editing. The saved value is not empty at this point, so the card goes back to the
    // button.
    setDraft(undefined);
    toast('success', `已保存${gameName}游戏ID`);
  };

  return (
    <form aria-label={gameName} onSubmit={save} className="flex min-w-0 items-center gap-3 rounded-m bg-raised p-3">
      <GameIconTile game={game} size={48} />
      <div className="flex min-w-0 grow flex-col gap-x-3 gap-y-1 @min-[740px]:flex-row @min-[740px]:items-center">
        <p title={gameName} className="min-w-0 grow truncate font-medium">
          {gameName}
        </p>
        <div className="flex h-8 shrink-0 items-center gap-1.5 @min-[740px]:w-44 @min-[740px]:justify-end">
          {showsInput ? (
            <>
              <Field
                ref={input}
                aria-label={`${gameName}游戏ID`}
                placeholder="添加游戏ID"
                value={draft ?? ''}
                onChange={setDraft}
                className="min-w-0 grow text-note"
                boxClassName="h-8 px-2.5"
              />
              <Button type="submit" size="s" className="h-8">
                保存
              </Button>
            </>
          ) : (
            <button
              type="button"
              title={saved}
              onClick={() => setDraft(saved)}
              className="h-8 truncate text-accent hover:underline"
            >
              {saved}
            </button>
          )}
        </div>
      </div>
    </form>
  );
}

/**
 * Draws a square of the given size in pixels. Without an icon it shows the first character of the
 * name on a background, or "?" if the name is empty. Spreading the name splits it by code points,
 * so a character made of two UTF-16 units is not cut in half.
 */
function GameIconTile({ game, size }: { game: Game; size: number }) {
  const icon = iconOf(game);
  return (
    <span
      style={{ width: size, height: size }}
      className={`grid shrink-0 place-items-center overflow-hidden rounded-m text-title text-muted ${icon ? '' : 'bg-hover'}`}
    >
      {icon ? (
        <Picture src={cdnUrl(icon)} fallback={null} className="size-full object-cover" />
      ) : (
        ([...textOf(game.name)][0] ?? '?')
      )}
    </span>
  );
}
