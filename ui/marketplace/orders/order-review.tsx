import { useState } from 'react';
import { TextArea } from '../../kit/controls/text-area.tsx';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { type Action, ActionButton } from '../parts/action.tsx';
import { ScorePicker, Stars } from '../parts/stars.tsx';

interface OrderReviewProps {
  order: CompanionOrder;
  action: Action;
  onSubmit: (review: { score: number; text: string }) => Promise<void>;
}

/** The customer's one review of a completed order: the form, then what they wrote. */
export function OrderReview({ order, action, onSubmit }: OrderReviewProps) {
  const [score, setScore] = useState(5);
  const [text, setText] = useState('');
  if (order.review_score) {
    return (
      <section className="rounded-m bg-raised p-5">
        <div className="flex justify-between">
          <h4 className="font-semibold">我的评价 · {order.review_score} 星</h4>
          <Stars score={order.review_score} />
        </div>
        <p className="mt-1 wrap-anywhere whitespace-pre-wrap text-muted select-text">
          {order.review_text || '未填写文字评价'}
        </p>
      </section>
    );
  }
  return (
    <section className="grid gap-3 rounded-m border border-line p-5">
      <div>
        <h4 className="text-lead font-semibold">评价本次服务</h4>
        <p className="text-hint text-muted">仅可评价一次，请根据实际体验评分。4、5 星计为好评。</p>
      </div>
      <ScorePicker score={score} onChange={setScore} />
      <TextArea
        label="服务体验"
        aside="选填"
        aria-label="评价内容"
        placeholder="说说这次服务体验（选填，最多500字）"
        maxLength={500}
        rows={4}
        value={text}
        onChange={setText}
      />
      <div className="flex items-start justify-between">
        <span className="text-hint text-muted tabular-nums">{text.length} / 500</span>
        <ActionButton
          look="primary"
          action={action}
          busyText="正在提交…"
          onRun={() => onSubmit({ score, text: text.trim() })}
        >
          提交评价
        </ActionButton>
      </div>
    </section>
  );
}
