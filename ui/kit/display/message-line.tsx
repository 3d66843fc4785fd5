import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { Button } from '../controls/button.tsx';
import { CloseButton } from '../controls/close-button.tsx';
import { AlertIcon, CheckCircleIcon, InfoIcon, WarningIcon } from './icons.ts';

const tones = {
  error: { Icon: AlertIcon, role: 'alert', look: 'bg-danger/12 text-danger-text' },
  warning: { Icon: WarningIcon, role: 'status', look: 'bg-warning/12 text-warning' },
  success: { Icon: CheckCircleIcon, role: 'status', look: 'bg-success/12 text-success' },
  info: { Icon: InfoIcon, role: 'status', look: 'bg-accent/8 text-text [&>svg]:text-accent' },
};

interface MessageLineProps {
  tone?: keyof typeof tones;
  /** Nothing is rendered when this is empty. */
  children: ReactNode;
  onRetry?: () => unknown;
  retryText?: string;
  onDismiss?: () => void;
  /** Scrolls into view when it appears, for a result shown far from the button that caused it. */
  reveal?: boolean;
  className?: string;
}

const revealed = new WeakSet<HTMLElement>();

/** Once only: a pane that is shown again stays where the user had scrolled to. */
function scrollIntoSight(line: HTMLElement | null): void {
  if (!line || revealed.has(line)) return;
  revealed.add(line);
  line.scrollIntoView({ block: 'nearest' });
}

/** An inline status message for a form or list: `<MessageLine onRetry={reload}>{error}</MessageLine>` */
export function MessageLine({
  tone = 'error',
  children,
  onRetry,
  retryText = '重试',
  onDismiss,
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
        `flex min-h-10 shrink-0 scroll-my-20 items-center gap-2 rounded-s px-3 py-1.5 text-note ${look}`,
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
      {onDismiss && <CloseButton label="关闭提示" size="s" onClick={onDismiss} className="-mr-1" />}
    </div>
  );
}
