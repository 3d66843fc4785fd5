import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { companionQuery } from '../../service/companion/companion.ts';
import { useFailureText } from '../../service/send-once.ts';
import { useRecordActions } from '../parts/record-actions.ts';
import { bountyGame } from './bounty.ts';
import type { NewBounty } from './bounty-requests.ts';
import {
  type BountyPublishTerms,
  escrowLine,
  initialPublishForm,
  isSubmitted,
  publicationOf,
  submitBountyPublish,
} from './forms/publication.ts';
import { PublishFields } from './forms/publish-fields.tsx';
import { SuccessScreen } from './forms/success-screen.tsx';
import { BountyFooter } from './panels/panel.tsx';

interface BountyPublishProps {
  viewerId?: string;
  onPublish: (bounty: NewBounty, onLate: () => void) => Promise<void>;
  onClose: () => void;
}

export function BountyPublish({ viewerId, onPublish, onClose }: BountyPublishProps) {
  const [form, setForm] = useState(() => initialPublishForm(viewerId));
  const { pending, failure, notice } = useRecordActions(publicationOf(viewerId));
  const busy = pending !== '';
  const settled = useSettled(busy);
  const error = useFailureText(failure);
  const query = useQuery({
    ...companionQuery<BountyPublishTerms>(['bounty-publish-terms', viewerId ?? ''], '/api/bounties/terms'),
    staleTime: 0,
  });
  const terms = query.isSuccess && !query.isFetching ? query.data : undefined;

  if (notice && isSubmitted(viewerId, form)) {
    return (
      <SuccessScreen
        eyebrow="TASK PUBLISHED"
        title="悬赏已发布"
        text="你的任务已经进入任务悬赏列表，等待合适的队友报名。"
        summary={[bountyGame(form.game).name, form.type, `¥${Number(form.reward)} 赏金`]}
        onClose={onClose}
      />
    );
  }
  return (
    <div className="flex min-h-full flex-col gap-3">
      <PublishFields form={form} disabled={busy} onChange={setForm} />
      <BountyFooter
        lead={
          <section aria-label="余额托管" className="flex items-baseline gap-3">
            <h4 className="font-semibold">余额托管</h4>
            {query.isError ? (
              <MessageLine onRetry={query.refetch}>读取托管信息失败</MessageLine>
            ) : (
              <p className="text-note text-muted tabular-nums">
                {query.data && query.isFetchedAfterMount ? escrowLine(query.data, form.reward) : '正在读取余额与费率…'}
              </p>
            )}
          </section>
        }
        hint={
          error ? (
            <span role="alert" className="text-danger-text">
              {error}
            </span>
          ) : notice ? (
            <span role="status" className="text-success">
              {notice}
            </span>
          ) : (
            '发布后可在“我的悬赏”中查看报名情况，选择合适的队友。'
          )
        }
      >
        <Button
          look="primary"
          ignoreDoubleClick
          busy={!settled}
          disabled={!busy && !(terms && form.title.trim() && form.description.trim() && form.reward)}
          onClick={() => void submitBountyPublish({ viewerId, form, terms, onPublish })}
          className="w-40"
        >
          {busy ? '正在托管并发布…' : '托管赏金并发布'}
        </Button>
      </BountyFooter>
    </div>
  );
}
