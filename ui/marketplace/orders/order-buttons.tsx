import { Button, type ButtonProps } from '../../kit/controls/button.tsx';
import { ChatIcon, HeadphonesIcon } from '../../kit/display/icons.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { openDirectChat } from '../../messaging/direct-message-origin-store.ts';
import { companionGet } from '../../service/companion/companion.ts';
import { OrderStatus } from '../../service/companion/companion-order.ts';
import { orderVoicePath } from '../../service/companion/voice-path.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';
import { useOpenInMain } from '../../service/window/open-in-main.ts';
import { ActionButton, useAction } from '../parts/action.tsx';

/** The other party of an order. */
export interface OrderContact {
  user_id?: number;
  nickname?: string;
  avatar?: string;
}

async function openOrderCounterpart(orderId: number): Promise<void> {
  const contact = await companionGet<OrderContact | null>(`/api/orders/${orderId}/contact`);
  const userId = positiveId(contact?.user_id);
  if (!userId) throw new Error('对方账号资料暂不可用');
  openDirectChat(String(userId), getCurrentUserId() ?? '');
}

export function ContactCounterpartButton({ orderId }: { orderId: number }) {
  const action = useAction();
  return (
    <div className="grid justify-items-start gap-1">
      <ActionButton action={action} busyText="正在打开私聊…" onRun={() => openOrderCounterpart(orderId)}>
        <ChatIcon />
        联系 TA
      </ActionButton>
      {action.error && (
        <p role="alert" className="max-w-60 text-hint text-danger-text">
          {action.error}
        </p>
      )}
    </div>
  );
}

interface EnterOrderVoiceButtonProps extends Pick<ButtonProps, 'look'> {
  orderId: number;
  status: number;
}

export function EnterOrderVoiceButton({ orderId, status, look }: EnterOrderVoiceButtonProps) {
  const openInMain = useOpenInMain();
  if (status !== OrderStatus.Accepted && status !== OrderStatus.InService) return null;
  return (
    <Button look={look} ignoreDoubleClick onClick={() => openInMain(orderVoicePath(orderId))}>
      <HeadphonesIcon />
      进入语音房间
    </Button>
  );
}
