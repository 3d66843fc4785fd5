import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { companionQuery } from '../../service/companion/companion.ts';
import { UnclearOutcome } from '../../service/send-once.ts';
import { useAction } from '../parts/action.tsx';
import { bountyGame } from './bounty.ts';
import type { NewBounty } from './bounty-requests.ts';
import {
  type BountyPublishTerms,
  defaultPublishForm,
  escrowLine,
  type PublishForm,
  runningPublication,
  submitBountyPublish,
} from './forms/publication.ts';
import { PublishFields } from './forms/publish-fields.tsx';
import { SuccessScreen } from './forms/success-screen.tsx';
import { BountyFooter } from './panels/panel.tsx';

interface BountyPublishProps {
  viewerId?: string;
  onPublish: (bounty: NewBounty) => Promise<void>;
  onClose: () => void;
}

export function BountyPublish({ viewerId, onPublish, onClose }: BountyPublishProps) {
  // If opened while a publication is pending, the form shows that publication and its outcome.
  const [earlier] = useState(() => runningPublication(viewerId));
  const [form, setForm] = useState(() => earlier?.form ?? defaultPublishForm());
  const [published, setPublished] = useState(false);
  /** The form whose publication is unclear, unless it was edited since. */
  const [unclear, setUnclear] = useState<PublishForm>();
  const action = useAction();
  const query = useQuery({
    ...companionQuery<BountyPublishTerms>(['bounty-publish-terms', viewerId ?? ''], '/api/bounties/terms'),
    staleTime: 0,
  });
  const terms = query.isSuccess && !query.isFetching ? query.data : undefined;

  const follow = (publish: () => Promise<void>) =>
    action.run(() =>
      publish().then(
        () => setPublished(true),
        (failure) => {
          setUnclear(failure instanceof UnclearOutcome ? form : undefined);
          throw failure;
        },
      ),
    );
  const appeared = unclear === form && !action.busy && !action.error;
  const followEarlier = useEffectEvent(() => earlier && follow(() => earlier.outcome));
  useEffect(() => void followEarlier(), []);

  if (published || appeared) {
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
      <PublishFields form={form} disabled={action.busy} onChange={setForm} />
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
          action.error ? (
            <span role="alert" className="text-danger-text">
              {action.error}
            </span>
          ) : (
            '发布后可在“我的悬赏”中查看报名情况，选择合适的队友。'
          )
        }
      >
        <Button
          look="primary"
          ignoreDoubleClick
          busy={action.busy}
          disabled={!action.busy && !(terms && form.title.trim() && form.description.trim() && form.reward)}
          onClick={() => follow(() => submitBountyPublish({ viewerId, form, terms, onPublish }))}
          className="w-40"
        >
          {action.busy ? '正在托管并发布…' : '托管赏金并发布'}
        </Button>
      </BountyFooter>
    </div>
  );
}
