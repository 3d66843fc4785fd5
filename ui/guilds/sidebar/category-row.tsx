import { memo } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChevronDownIcon, PlusIcon } from '../../kit/display/icons.ts';
import type { SidebarCategory } from '../channel-tree.ts';

interface CategoryRowProps {
  category: SidebarCategory;
  folded: boolean;
  onFold: (category: SidebarCategory) => void;
  /** For those who may create channels. */
  onCreate?: (category: SidebarCategory) => void;
}

export const CategoryRow = memo(({ category, folded, onFold, onCreate }: CategoryRowProps) => (
  <div className="flex h-9.5 items-end gap-1 pr-1 pb-1 pl-2 text-hint text-faint">
    <button
      type="button"
      onClick={() => onFold(category)}
      className="min-w-0 grow truncate py-0.5 text-left transition-colors hover:text-text"
    >
      {category.name}
    </button>
    {onCreate && (
      <IconButton
        label={`在${category.name}中创建频道`}
        tip="top"
        onClick={() => onCreate(category)}
        className="size-5! text-faint!"
      >
        <PlusIcon className="size-3.5!" />
      </IconButton>
    )}
    <IconButton
      label={`${folded ? '展开' : '收起'}${category.name}`}
      tip={false}
      aria-expanded={!folded}
      onClick={() => onFold(category)}
      className="size-5! text-faint!"
    >
      <ChevronDownIcon className={`size-3.5! transition-transform ${folded ? '-rotate-90' : ''}`} />
    </IconButton>
  </div>
));
