/*
 * Provides the two filter rows of the hall, one for several tags and one for a single game. Both
 * are controlled: the selection comes in as a prop and changes go out through `onChange`. This
 * matters because `ChipRow` renders its children twice, in the row and in its panel, and both
 * copies must agree.
 */
import { Chips } from '../../kit/controls/chips.tsx';
import { toggled } from '../../kit/toggled.ts';
import type { Game } from '../../service/game.ts';
import { NO_TAGS, TagChips, useGameTags } from '../room-form/tag-chips.tsx';
import { ChipRow } from './chip-row.tsx';

const NoChips = ({ text }: { text: string }) => <p className="text-note leading-7.5 text-faint">{text}</p>;

interface TagFilterProps {
  gameId?: number;
  selected: ReadonlySet<string>;
  onChange: (selected: ReadonlySet<string>) => void;
}

export function TagFilter({ gameId, selected, onChange }: TagFilterProps) {
  const { tags, loading } = useGameTags(gameId);
  // Leaving out `onClear` hides the clear button. The note about missing tags waits until loading
  // has ended.
  return (
    <ChipRow heading="全部标签" onClear={selected.size > 0 ? () => onChange(NO_TAGS) : undefined}>
      {tags.length > 0 ? (
        <TagChips label="标签" tags={tags} selected={selected} onToggle={(tag) => onChange(toggled(selected, tag))} />
      ) : (
        !loading && <NoChips text="该游戏暂无标签" />
      )}
    </ChipRow>
  );
}

interface HotGameFilterProps {
  games: readonly Game[];
  loading: boolean;
  /** A game's name; empty for all games. */
  selected: string;
  onChange: (selected: string) => void;
}

export function HotGameFilter({ games, loading, selected, onChange }: HotGameFilterProps) {
  // The chip for all games has the empty value, the same one that clearing the filter reports.
  const chips = [{ value: '', label: '全部游戏' }, ...games.map(({ name }) => ({ value: name, label: name }))];
  // Choosing the selected game again also returns to all games.
  return (
    <ChipRow heading="热门游戏" onClear={selected ? () => onChange('') : undefined}>
      <div className="flex gap-3">
        <Chips
          label="游戏"
          chips={chips}
          value={selected}
          onChange={(name) => onChange(name === selected ? '' : name)}
        />
        {games.length === 0 && !loading && <NoChips text="暂无热门游戏" />}
      </div>
    </ChipRow>
  );
}
