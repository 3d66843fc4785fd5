/** Components shared by the two panes. */
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import type { SelectOption } from '../../kit/controls/behaviour/select-search.ts';
import { Select } from '../../kit/controls/select.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { SearchIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { companionError } from '../../service/companion/companion.ts';
import { ReadFailure } from '../parts/read-failure.tsx';

interface PaneFrameProps {
  title: string;
  subtitle: string;
  buttons: ReactNode;
  children: ReactNode;
}

export function PaneFrame({ title, subtitle, buttons, children }: PaneFrameProps) {
  return (
    <section aria-label={title} className="h-full overflow-y-auto px-4 pt-3 pb-6 [scrollbar-gutter:stable]">
      <header className="flex h-14 items-center gap-2.5 beside-badge:pr-40">
        <h1 className="shrink-0 text-title font-semibold">{title}</h1>
        <p className="mr-auto ml-1 truncate text-note text-muted">{subtitle}</p>
        {buttons}
      </header>
      <div className="grid grid-cols-1 gap-3.5">{children}</div>
    </section>
  );
}

interface ServiceFilterSelectProps {
  label: string;
  options: readonly SelectOption[];
  value: string;
  onChange: (value: string) => void;
  searchable?: boolean;
}

export function ServiceFilterSelect({ label, ...select }: ServiceFilterSelectProps) {
  return (
    <fieldset aria-label={label} className="flex items-center gap-2 text-note text-muted">
      {label}
      <Select
        {...select}
        label={label}
        searchPlaceholder={`搜索${label}`}
        className="w-32 text-text"
        triggerClassName="h-8 text-note"
      />
    </fieldset>
  );
}

interface PaneListProps {
  query: UseQueryResult;
  loadingText: string;
  emptyText: string;
  className: string;
  children: ReactNode[];
}

/** The cards, or the loading, empty or error state. Loaded rows stay when a refetch fails. */
export function PaneList({ query, loadingText, emptyText, className, children }: PaneListProps) {
  if (query.isPending) return <LoadingState className="py-32">{loadingText}</LoadingState>;
  if (children.length === 0) {
    if (query.isError) return <ReadFailure query={query} retryText="重新加载" className="py-32" />;
    return <EmptyState icon={<SearchIcon />} title={emptyText} className="py-32" />;
  }
  return (
    <>
      <MessageLine onRetry={query.refetch} retryText="重新加载">
        {query.isError && companionError(query.error)}
      </MessageLine>
      <div
        aria-busy={query.isPlaceholderData}
        className={`grid gap-3 transition-opacity aria-busy:opacity-60 ${className}`}
      >
        {children}
      </div>
    </>
  );
}
