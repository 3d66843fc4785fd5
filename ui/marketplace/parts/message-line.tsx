import type { ReactNode } from 'react';
import { classes } from '../../kit/classes.ts';
import { Button } from '../../kit/controls/button.tsx';
import { AlertIcon, CheckCircleIcon, InfoIcon, WarningIcon } from '../../kit/display/icons.ts';

const tones = {
  error: { Icon: AlertIcon, role: 'alert', look: 'bg-danger/12 text-danger-text' },
  warning: { Icon: WarningIcon, role: 'status', look: 'bg-warning/12 text-warning' },
  success: { Icon: CheckCircleIcon, role: 'status', look: 'bg-success/12 text-success' },
  info: { Icon: InfoIcon, role: 'status', look: 'bg-accent/8 text-text [&>svg]:text-accent' },
};

export interface MessageLineProps {
  tone?: keyof typeof tones;
  /** Nothing is drawn without it. */
  children: ReactNode;
  onRetry?: () => unknown;
  retryText?: string;
  /** Scrolls into sight when it appears: for the answer to a press that may lie far from it. */
  reveal?: boolean;
  className?: string;
}

const scrollIntoSight = (line: HTMLElement | null) => void line?.scrollIntoView({ block: 'nearest' });

export function MessageLine({
  tone = 'error',
  children,
  onRetry,
  retryText = '重试',
  reveal,
  className,
}: MessageLineProps) {
  if (!children) return null;
  const { Icon, role, look } = tones[tone];
  return (
    <div
      ref={reveal ? scrollIntoSight : undefined}
      role={role}
      className={classes(
        `flex min-h-10 scroll-my-20 items-center gap-2 rounded-s px-3 py-1.5 text-note ${look}`,
        className,
      )}
    >
      <Icon className="size-4" />
      <span className="min-w-0 grow wrap-anywhere">{children}</span>
      {onRetry && (
        <Button size="s" onClick={() => onRetry()} className="-mr-1.5">
          {retryText}
        </Button>
      )}
    </div>
  );
}
