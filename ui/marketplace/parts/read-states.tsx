/** What stands in place of something that hasn't been read. */
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { AlertIcon } from '../../kit/display/icons.ts';
import { Spinner } from '../../kit/display/spinner.tsx';
import { companionError } from '../../service/companion/companion.ts';

export function Loading({ children, className = 'py-20' }: { children: string; className?: string }) {
  return <EmptyState icon={<Spinner label={children} />} title={children} className={className} />;
}

export interface ReadFailureProps {
  query: { error: unknown; isFetching: boolean; refetch(): unknown };
  retryText?: string;
  /** While it is read again. */
  busyText?: string;
  className?: string;
}

export function ReadFailure({
  query,
  retryText = '重试',
  busyText = retryText,
  className = 'py-20',
}: ReadFailureProps) {
  return (
    <EmptyState
      icon={<AlertIcon />}
      title={<span role="alert">{companionError(query.error)}</span>}
      className={className}
    >
      <Button size="s" busy={query.isFetching} onClick={() => void query.refetch()}>
        {query.isFetching ? busyText : retryText}
      </Button>
    </EmptyState>
  );
}
