import { FailedState } from '../../kit/display/failed-state.tsx';
import { companionError } from '../../service/companion/companion.ts';

interface ReadFailureProps {
  query: { error: unknown; isFetching: boolean; refetch(): unknown };
  retryText?: string;
  /** Shown during the retry. */
  busyText?: string;
  className?: string;
}

/** The error state of a failed query, with the service's message. */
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
