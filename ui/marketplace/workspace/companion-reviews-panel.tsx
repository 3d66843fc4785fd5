import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { StarIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { asNumber, listOf, recordsOf } from '../../kit/record.ts';
import { companionError, companionPost, companionQuery } from '../../service/companion/companion.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { refreshQueries } from '../../service/query-client.ts';
import type { CompanionReview, CompanionReviewPage } from '../companions/companion-reviews.ts';
import { ActionButton, useAction } from '../parts/action.tsx';
import { localDate } from '../parts/local-time.ts';
import { Stars } from '../parts/stars.tsx';
import { Section, WORKSPACE_PAGE_SIZE, WorkspacePager } from './workspace-parts.tsx';

function summaryOf({ distribution, average, positive_rate }: CompanionReviewPage = {}): string {
  const count = listOf(distribution).reduce((sum, reviews) => sum + (asNumber(reviews) ?? 0), 0);
  const [score, rate] = [asNumber(average) ?? 0, asNumber(positive_rate) ?? 0];
  return count > 0 ? `${score.toFixed(2)} 分 · ${count} 条评价 · 好评率 ${rate.toFixed(1)}%` : '';
}

export function CompanionReviewsPanel({ companionId }: { companionId: number }) {
  const [page, setPage] = useState(1);
  // A new object at every opening, so that a saved reply closes its own editor, not one opened since.
  const [editor, setEditor] = useState<{ id: number }>();
  const [text, setText] = useState('');
  const action = useAction();
  const query = useQuery(
    companionQuery<CompanionReviewPage>(
      ['companion-reviews', companionId, page],
      `/api/coaches/${companionId}/reviews?page=${page}&page_size=${WORKSPACE_PAGE_SIZE}`,
    ),
  );
  const { total = 0, list } = query.data ?? {};
  const reviews = recordsOf(list);

  const open = ({ id, reply = '' }: CompanionReview) => {
    setEditor({ id });
    setText(reply);
  };
  const save = async (id: number) => {
    await companionPost(`/api/coach/reviews/${id}/reply`, { text: text.trim() });
    setEditor((now) => (now === editor ? undefined : now));
    await refreshQueries(['companion-reviews', companionId]);
  };

  return (
    <Section title="评价管理" aside={summaryOf(query.data)}>
      <MessageLine reveal={Boolean(action.error)} onRetry={action.error ? undefined : query.refetch}>
        {action.error || (query.isError && companionError(query.error))}
      </MessageLine>
      {query.isPending && <LoadingState>正在读取评价…</LoadingState>}
      {query.data && reviews.length === 0 && (
        <EmptyState icon={<StarIcon />} title="暂无评价，完成订单后的用户评价会显示在这里。" className="py-20" />
      )}
      <ul className="grid grid-cols-1 gap-2.5 empty:hidden">
        {reviews.map((review) => (
          <Review key={review.id} review={review} onReply={editor?.id === review.id ? undefined : () => open(review)}>
            {editor?.id === review.id && (
              <>
                <TextArea autoFocus aria-label="评价回复" rows={2} maxLength={500} value={text} onChange={setText} />
                <div className="flex justify-end gap-2.5">
                  <Button onClick={() => setEditor(undefined)}>取消</Button>
                  <ActionButton look="primary" action={action} disabled={!text.trim()} onRun={() => save(review.id)}>
                    保存回复
                  </ActionButton>
                </div>
              </>
            )}
          </Review>
        ))}
      </ul>
      {total > WORKSPACE_PAGE_SIZE && <WorkspacePager page={page} total={total} onChange={setPage} />}
    </Section>
  );
}

interface ReviewProps {
  review: CompanionReview;
  /** Undefined while the review's reply editor is open. */
  onReply?: () => void;
  children: ReactNode;
}

function Review({ review, onReply, children }: ReviewProps) {
  return (
    <li className="flex items-start gap-3.5 rounded-m bg-raised p-4">
      <Picture
        src={avatarUrl(review.avatar)}
        fallback={avatarUrl('')}
        alt="评价者头像"
        className="size-10 shrink-0 rounded-full object-cover"
      />
      <div className="grid min-w-0 grow grid-cols-1 gap-2.5 wrap-anywhere">
        <div className="flex items-center gap-3">
          <div className="min-w-0 grow">
            <b className="block truncate font-semibold">
              {review.nickname} · {review.game}
            </b>
            <p className="flex gap-3 text-hint text-faint">
              {localDate(review.created_at)}
              <Stars score={review.score} />
            </p>
          </div>
          <Button size="s" disabled={!onReply} onClick={onReply}>
            {review.reply ? '编辑回复' : '回复评价'}
          </Button>
        </div>
        <p className={review.text ? 'whitespace-pre-line select-text' : 'text-faint'}>
          {review.text || '用户未填写文字评价'}
        </p>
        {review.reply && (
          <p className="rounded-s bg-page px-3 py-2 text-note whitespace-pre-line text-muted select-text">
            陪玩回复：{review.reply}
          </p>
        )}
        {children}
      </div>
    </li>
  );
}
