import { useEffect, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { ORDER_CANCEL_REASONS } from '../../service/companion/companion-order.ts';
import { cancelCompanionOrder } from '../../service/companion/order-requests.ts';
import { ActionButton, useAction } from '../parts/action.tsx';

interface OrderCancelFormProps {
  orderId: number;
  paid: boolean;
  disabled: boolean;
  /** Awaited after the service has cancelled the order. */
  onDone: () => Promise<void>;
  onBusyChange: (busy: boolean) => void;
}

/** A button in a wrapping row, which expands into a form as wide as that row. */
export function OrderCancelForm({ orderId, paid, disabled, onDone, onBusyChange }: OrderCancelFormProps) {
  const [open, setOpen] = useState(false);
  const [reason, setReason] = useState('');
  const [note, setNote] = useState('');
  const action = useAction();
  const buttons = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these can push the buttons out of view.
  useEffect(() => void buttons.current?.scrollIntoView({ block: 'nearest' }), [open, reason, action.error]);

  const cancel = async () => {
    onBusyChange(true);
    try {
      await cancelCompanionOrder(orderId, reason, note);
      await onDone();
      setOpen(false);
    } finally {
      onBusyChange(false);
    }
  };

  if (!open) {
    return (
      <Button look="ghost" disabled={disabled} onClick={() => setOpen(true)} className="ml-auto">
        取消订单{paid && '并申请原路退款'}
      </Button>
    );
  }
  return (
    <section className="grid w-full gap-3 rounded-m border border-line p-5">
      <h4 className="font-semibold">请选择取消原因</h4>
      <Chips
        label="取消原因"
        chips={ORDER_CANCEL_REASONS}
        value={reason}
        onChange={(value) => {
          setReason(value);
          action.setError('');
        }}
      />
      {reason === 'other' && (
        <TextArea
          aria-label="其他取消原因"
          placeholder="补充原因（选填，最多200字）"
          maxLength={200}
          rows={2}
          value={note}
          onChange={setNote}
        />
      )}
      {paid && <p className="text-note text-muted">取消成功后申请原路退款，到账时间以支付渠道为准。</p>}
      <MessageLine>{action.error}</MessageLine>
      <div ref={buttons} className="flex scroll-mb-11 justify-end gap-2.5">
        <Button disabled={action.busy} ignoreDoubleClick onClick={() => setOpen(false)}>
          保留订单
        </Button>
        <ActionButton look="danger" action={action} busyText="正在取消…" disabled={disabled || !reason} onRun={cancel}>
          确认取消
        </ActionButton>
      </div>
    </section>
  );
}
