/*
 * Draws the heading of a channel category in the sidebar. Its name and its chevron both report the
 * category to the same fold callback, while the fold state itself comes from the parent.
 */
import { memo } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChevronDownIcon, PlusIcon } from '../../kit/display/icons.ts';
import type { SidebarCategory } from '../channel-tree.ts';

interface CategoryRowProps {
  category: SidebarCategory;
  folded: boolean;
  onFold: (category: SidebarCategory) => void;
  /** Set only if the user may create channels. */
  onCreate?: (category: SidebarCategory) => void;
}

/**
 * `memo` compares props by identity, so the parent has to pass the same callbacks and category
 * object between renders; otherwise each heading renders again with the list. The chevron points
 * down when open and turns by 90 degrees when folded.
 */
export const CategoryRow = memo(({ category, folded, onFold, onCreate }: CategoryRowProps) => (
  <div className="flex h-9.5 items-end pr-0.5 pb-0.5 pl-2 text-hint text-faint">
    <button
      type="button"
      onClick={() => onFold(category)}
      className="h-6 min-w-0 grow truncate text-left transition-colors hover:text-text"
    >
      {category.name}
    </button>
    {onCreate && (
      <IconButton
        label={`在${category.name}中创建频道`}
        tip="top"
        onClick={() => onCreate(category)}
        size="s"
        className="text-faint"
      >
        <PlusIcon />
      </IconButton>
    )}
    <IconButton
      label={`${folded ? '展开' : '收起'}${category.name}`}
      tip={false}
      aria-expanded={!folded}
      onClick={() => onFold(category)}
      size="s"
      className="text-faint"
    >
      <ChevronDownIcon className={`transition-transform ${folded ? '-rotate-90' : ''}`} />
    </IconButton>
  </div>
));
