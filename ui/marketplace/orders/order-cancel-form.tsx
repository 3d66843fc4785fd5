import { useEffect, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { ORDER_CANCEL_REASONS } from '../../service/companion/companion-order.ts';
import { type Action, ActionButton } from '../parts/action.tsx';

interface OrderCancelFormProps {
  paid: boolean;
  /** The order's. Its screen shows the error, because the form disappears when the order moves on. */
  action: Action;
  onCancel: (reason: string, note: string) => Promise<void>;
}

/** A button in a wrapping row, which expands into a form as wide as that row. */
export function OrderCancelForm({ paid, action, onCancel }: OrderCancelFormProps) {
  const [open, setOpen] = useState(false);
  const [reason, setReason] = useState('');
  const [note, setNote] = useState('');
  const buttons = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these can push the buttons out of view.
  useEffect(() => void buttons.current?.scrollIntoView({ block: 'nearest' }), [open, reason]);

  const cancel = async () => {
    await onCancel(reason, note);
    setOpen(false);
  };

  if (!open) {
    return (
      <Button look="ghost" disabled={action.busy} onClick={() => setOpen(true)} className="ml-auto">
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
      <div ref={buttons} className="flex scroll-mb-11 justify-end gap-2.5">
        <Button disabled={action.busy} ignoreDoubleClick onClick={() => setOpen(false)}>
          保留订单
        </Button>
        <ActionButton look="danger" action={action} busyText="正在取消…" disabled={!reason} onRun={cancel}>
          确认取消
        </ActionButton>
      </div>
    </section>
  );
}
