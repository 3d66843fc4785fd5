import type { ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import { EmptyState } from './empty-state.tsx';
import { AlertIcon } from './icons.ts';

interface FailedStateProps {
  title?: ReactNode;
  hint?: ReactNode;
  /** The button is busy while the returned promise is pending. */
  onRetry?: () => unknown;
  retryText?: string;
  /** Shows the button as busy, for a retry started elsewhere. */
  retrying?: boolean;
  className?: string;
}

/** `<FailedState onRetry={() => rooms.refetch()} />` */
export function FailedState({
  title = '加载失败',
  hint,
  onRetry,
  retryText = '重试',
  retrying,
  className,
}: FailedStateProps) {
  return (
    <EmptyState icon={<AlertIcon />} title={<span role="alert">{title}</span>} hint={hint} className={className}>
      {onRetry && (
        <Button size="s" busy={retrying} onClick={() => onRetry()}>
          {retryText}
        </Button>
      )}
    </EmptyState>
  );
}
