import { FailedState } from '../../kit/display/failed-state.tsx';
import { companionError } from '../../service/companion/companion.ts';

export interface ReadFailureProps {
  query: { error: unknown; isFetching: boolean; refetch(): unknown };
  retryText?: string;
  /** While it is read again. */
  busyText?: string;
  className?: string;
}

/** Stands in place of what a query couldn't read, with the service's reason. */
export function ReadFailure({
  query,
  retryText = '重试',
  busyText = retryText,
  className = 'py-20',
}: ReadFailureProps) {
  return (
    <FailedState
      title={companionError(query.error)}
      onRetry={query.refetch}
      retryText={query.isFetching ? busyText : retryText}
      retrying={query.isFetching}
      className={className}
    />
  );
}
