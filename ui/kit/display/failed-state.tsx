import type { ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import { EmptyState } from './empty-state.tsx';
import { AlertIcon } from './icons.ts';

export interface FailedStateProps {
  title?: ReactNode;
  hint?: ReactNode;
  /** The button is busy while the promise that this returns is open. */
  onRetry?: () => unknown;
  className?: string;
}

/** `<FailedState onRetry={() => rooms.refetch()} />` */
export function FailedState({ title = '加载失败', hint, onRetry, className }: FailedStateProps) {
  return (
    <EmptyState icon={<AlertIcon />} title={title} hint={hint} className={className}>
      {onRetry && (
        <Button size="s" onClick={() => onRetry()}>
          重试
        </Button>
      )}
    </EmptyState>
  );
}
