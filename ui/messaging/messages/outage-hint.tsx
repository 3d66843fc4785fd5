import { Button } from '../../kit/controls/button.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { refreshFriends } from '../../service/people/friend-queries.ts';
import { reconnectIM } from '../session/im.ts';

const HINT = '聊天服务未连接，请稍后重试';

function retry() {
  void refreshFriends();
  return reconnectIM();
}

/** Shown during `imOutage`: instead of an empty list, or as a strip beside a list that has rows. */
export function OutageHint({ strip = false, className = '' }: { strip?: boolean; className?: string }) {
  if (!strip) return <FailedState title={HINT} onRetry={retry} className={className} />;
  return (
    <p
      role="alert"
      className={`flex shrink-0 items-center justify-between gap-1 rounded-m bg-raised py-1 pr-1 pl-3 text-hint text-warning ${className}`}
    >
      {HINT}
      <Button look="ghost" size="s" onClick={retry}>
        重试
      </Button>
    </p>
  );
}
