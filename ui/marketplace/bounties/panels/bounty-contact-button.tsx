import { useEffect, useState } from 'react';
import { Turns } from '../../../kit/flow.ts';
import { positiveId } from '../../../kit/positive-id.ts';
import { openDirectChat } from '../../../messaging/direct-message-origin-store.ts';
import { companionGet } from '../../../service/companion/companion.ts';
import { getCurrentUserId } from '../../../service/session/tokens.ts';
import { ActionButton, useAction } from '../../parts/action.tsx';

interface BountyContactButtonProps {
  taskId: number;
  applicationId: number;
  onClose: () => void;
}

export function BountyContactButton({ taskId, applicationId, onClose }: BountyContactButtonProps) {
  const action = useAction();
  const [turns] = useState(() => new Turns());
  // Ignore a response after unmount: it would close whichever dialog is open by then.
  useEffect(() => () => turns.end(), [turns]);

  const contact = async () => {
    const turn = turns.next();
    const path = `/api/bounties/${taskId}/contact?application_id=${applicationId}`;
    const userId = positiveId((await companionGet<{ user_id?: number } | null>(path))?.user_id);
    if (!userId) throw new Error('对方账号暂不可用');
    if (turn.stale) return;
    onClose();
    openDirectChat(String(userId), getCurrentUserId() ?? '');
  };

  return (
    <div className="grid shrink-0 justify-items-end gap-1">
      <ActionButton action={action} size="s" look="ghost" busyText="正在打开…" onRun={contact} className="w-22">
        私聊沟通
      </ActionButton>
      {action.error && (
        <p role="alert" className="max-w-40 text-hint text-danger-text wrap-anywhere">
          {action.error}
        </p>
      )}
    </div>
  );
}
