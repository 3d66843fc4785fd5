/*
 * Loads a game's tags and shows them as chips that can be switched on and off. The selection
 * belongs to the caller: a click only reports the tag through `onToggle`, and the chips follow the
 * `selected` set that comes back.
 */
import { useQuery } from '@tanstack/react-query';
import { classes } from '../../kit/classes.ts';
import { Chip } from '../../kit/controls/chips.tsx';
import { isText, listOf } from '../../kit/record.ts';
import { getApiGamesByIdTagsOptions } from '../../service/operations/games.ts';

/**
 * One shared empty set, typed read-only because every form without tags starts with this same
 * object.
 */
export const NO_TAGS: ReadonlySet<string> = new Set();

/** A game's tags; empty without a game or when the request fails. */
export function useGameTags(gameId: number | undefined, enabled = true): { tags: string[]; loading: boolean } {
  // The id 0 only fills the path while there is no game; the request is disabled then.
  const { data, isLoading } = useQuery({
    ...getApiGamesByIdTagsOptions({ path: { id: gameId ?? 0 } }),
    enabled: enabled && gameId !== undefined,
    meta: { silent: true },
  });
  return { tags: listOf(data?.data).filter(isText), loading: isLoading };
}

interface TagChipsProps {
  label: string;
  /**
   * May contain duplicates, which are dropped before drawing because each tag is also its chip's
   * key.
   */
  tags: readonly string[];
  selected: ReadonlySet<string>;
  onToggle: (tag: string) => void;
  className?: string;
}

/** A multi-select of tags. */
export function TagChips({ label, tags, selected, onToggle, className }: TagChipsProps) {
  return (
    <fieldset aria-label={label} className={classes('flex flex-wrap gap-2', className)}>
      {[...new Set(tags)].map((tag) => (
        <Chip key={tag} pressed={selected.has(tag)} onClick={() => onToggle(tag)}>
          {tag}
        </Chip>
      ))}
    </fieldset>
  );
}

/** The tag chips with their heading, for dialogs; renders nothing without tags. */
export function TagField(chips: Omit<TagChipsProps, 'className'>) {
  // Also hides the heading while the tags are loading, as the list is empty until then.
  if (chips.tags.length === 0) return null;
  return (
    <div>
      <p className="mb-2 text-note text-muted">{chips.label}</p>
      <TagChips {...chips} />
    </div>
  );
}
