export const ALL_CATEGORIES = 'all';

export interface CategoryTab {
  value: string;
  label: string;
}

/** "All", then each category in the order of its first item, which also supplies its label. */
export function categoryTabs(categories: readonly CategoryTab[]): CategoryTab[] {
  const labels = new Map([[ALL_CATEGORIES, '全部']]);
  for (const { value, label } of categories) if (!labels.has(value)) labels.set(value, label);
  return [...labels].map(([value, label]) => ({ value, label }));
}
