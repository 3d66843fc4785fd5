/*
 * Shows a companion's screenshots and reviews under two tabs. `CompanionMedia` owns the tab, the
 * filter and the review query, so the total can reach the tab's label and the filter survives a
 * switch to the screenshots and back. `Reviews` draws the query's state and hands rating and page
 * changes up, which changes the query key and loads the matching page. `Photos` works from the
 * person record alone and keeps only the picture being previewed.
 */
import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Chips } from '../../kit/controls/chips.tsx';
import { Pager, pageCount } from '../../kit/controls/pager.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { ChatIcon, ImageIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { asNumber, listOf, recordsOf } from '../../kit/record.ts';
import { ImagePreviewOverlay } from '../../messaging/messages/image-preview-overlay.tsx';
import { companionQuery } from '../../service/companion/companion.ts';
import type { CompanionPerson } from '../../service/companion/companion-person.ts';
import { avatarUrl, cdnUrl, DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { localDate } from '../parts/local-time.ts';
import { ReadFailure } from '../parts/read-failure.tsx';
import { Stars } from '../parts/stars.tsx';
import type { CompanionReview, CompanionReviewPage } from './companion-reviews.ts';

/**
 * Goes into the request and into the page count alike, so the pager divides the total by the same
 * size the service was asked for.
 */
const PAGE_SIZE = 5;
const RATINGS = [
  { value: 'all', label: '全部' },
  { value: 'positive', label: '好评' },
  { value: 'neutral', label: '中评' },
  { value: 'negative', label: '差评' },
];

/**
 * Rating and page are kept in one object so that a new rating and the return to page 1 happen in a
 * single update. As two separate states they could ask for page 4 of a rating that has only one
 * page.
 */
interface ReviewFilter {
  rating: string;
  page: number;
}

/**
 * Adds up the counts per score instead of using the list's `total`, so the number does not depend
 * on the chosen rating. An entry without a usable number adds 0: `[1, 0, 2, 4, 10]` gives 17.
 */
const reviewCount = ({ distribution }: CompanionReviewPage) =>
  listOf(distribution).reduce((sum, count) => sum + (asNumber(count) ?? 0), 0);

/** A companion's screenshots and reviews. */
export function CompanionMedia({ person }: { person: CompanionPerson }) {
  const [tab, setTab] = useState<'screenshots' | 'reviews'>('screenshots');
  const [filter, setFilter] = useState<ReviewFilter>({ rating: 'all', page: 1 });
  // Each pair of rating and page has its own key. The query stays disabled until the reviews tab
  // is opened, so looking at screenshots alone requests no reviews, and the tab's label has no
  // number until the first page has arrived.
  const reviews = useQuery({
    ...companionQuery<CompanionReviewPage>(
      ['companion-review-stats', person.id, filter.rating, filter.page],
      `/api/coaches/${person.id}/reviews?page=${filter.page}&page_size=${PAGE_SIZE}&rating=${filter.rating}`,
    ),
    enabled: tab === 'reviews',
  });
  // Keeps the count in the tab's label while another page loads.
  const [count, setCount] = useState<number>();
  // React allows setting a component's own state during render only behind a condition that soon
  // turns false. Here the second pass finds both counts equal and stops; without the comparison it
  // would render endlessly.
  if (reviews.data && reviewCount(reviews.data) !== count) setCount(reviewCount(reviews.data));

  return (
    <section aria-label="游戏截图和用户评价">
      <Tabs
        label="资料内容"
        value={tab}
        onChange={setTab}
        tabs={[
          { value: 'screenshots', label: '游戏截图' },
          { value: 'reviews', label: count === undefined ? '评价' : `评价(${count})` },
        ]}
        className="mb-4 border-b border-line"
      />
      <div className="min-h-52">
        {tab === 'screenshots' ? (
          <Photos person={person} />
        ) : (
          <Reviews query={reviews} filter={filter} onChange={setFilter} />
        )}
      </div>
    </section>
  );
}

function Photos({ person }: { person: CompanionPerson }) {
  const [previewed, setPreviewed] = useState<{ src: string; alt: string }>();
  // The number is given before the filter runs, so a key without a URL leaves a gap: if the second
  // of three is dropped, the names end in 1 and 3. The numbers stay unique, which lets `alt` serve
  // as the React key below.
  const photos = person.photos
    .map((key, index) => ({ src: cdnUrl(key), alt: `${person.name}的游戏截图 ${index + 1}` }))
    .filter(({ src }) => src);
  if (photos.length === 0) return <EmptyState icon={<ImageIcon />} title="暂未上传游戏截图" className="py-14" />;
  return (
    <div className="grid grid-cols-3 gap-2.5">
      {photos.map((photo) => (
        <button
          key={photo.alt}
          type="button"
          aria-label={`查看${photo.alt}`}
          onClick={() => setPreviewed(photo)}
          className="overflow-hidden rounded-m bg-raised transition hover:brightness-112"
        >
          <Picture {...photo} className="aspect-square w-full object-cover" />
        </button>
      ))}
      {previewed && (
        <div data-companion-photo-preview="true" className="contents">
          <ImagePreviewOverlay {...previewed} focusClose onClose={() => setPreviewed(undefined)} />
        </div>
      )}
    </div>
  );
}

interface ReviewsProps {
  query: UseQueryResult<CompanionReviewPage>;
  filter: ReviewFilter;
  /**
   * Takes a complete filter, because it replaces the old one and merges nothing.
   */
  onChange: (filter: ReviewFilter) => void;
}

function Reviews({ query, filter: { rating, page }, onChange }: ReviewsProps) {
  // The error is checked before the data, so a failed reload replaces reviews that were already on
  // screen with the retry view.
  if (query.isError) return <ReadFailure query={query} retryText="重新加载评价" busyText="重试中…" className="py-10" />;
  if (!query.data) return <LoadingState className="py-14">正在读取评价…</LoadingState>;
  const reviews = recordsOf(query.data.list);
  // Tells whether there are reviews under any rating, not just the chosen one. It separates an
  // empty filter from a companion without reviews, and turns the positive rate into a dash where
  // there is nothing to rate.
  const reviewed = reviewCount(query.data) > 0;
  // The pager below also stays when `page` is above 1 though only one page is left. A visitor on
  // page 2 of a list that has shrunk can then still go back.
  const pages = pageCount(query.data.total, PAGE_SIZE);
  return (
    <div className="grid grid-cols-1 gap-4">
      <div className="flex items-center justify-between">
        <Chips label="评价筛选" chips={RATINGS} value={rating} onChange={(rating) => onChange({ rating, page: 1 })} />
        <span className="text-note text-muted">
          好评率 {reviewed ? `${Math.round(query.data.positive_rate ?? 0)}%` : '—'}
        </span>
      </div>
      {reviews.map((review) => (
        <Review key={review.id} review={review} />
      ))}
      {reviews.length === 0 && (
        <EmptyState
          icon={<ChatIcon />}
          title={rating !== 'all' && reviewed ? '当前筛选下暂无评价' : '暂无评价'}
          className="py-10"
        />
      )}
      {(pages > 1 || page > 1) && (
        <Pager
          label="评价分页"
          page={page}
          pages={pages}
          disabled={query.isFetching}
          onChange={(page) => onChange({ rating, page })}
        />
      )}
    </div>
  );
}

/**
 * A review without text gets a muted standing line in its place, while a missing reply leaves out
 * its whole box.
 */
function Review({ review }: { review: CompanionReview }) {
  return (
    <article className="flex gap-3 text-note">
      <Picture
        src={avatarUrl(review.avatar)}
        fallback={DEFAULT_USER_AVATAR}
        alt="评价者头像"
        className="size-9 rounded-full object-cover"
      />
      <div className="min-w-0 grow">
        <div className="flex items-baseline gap-2">
          <b className="truncate font-medium">{review.nickname}</b>
          <span className="mr-auto text-hint text-faint">{localDate(review.created_at)}</span>
          <Stars score={review.score} />
        </div>
        <p className={`wrap-anywhere whitespace-pre-wrap select-text ${review.text ? '' : 'text-muted'}`}>
          {review.text || '用户未填写文字评价'}
        </p>
        {review.reply && (
          <p className="mt-1.5 rounded-s bg-raised px-3 py-1.5 wrap-anywhere text-muted select-text">
            陪玩回复：{review.reply}
          </p>
        )}
      </div>
    </article>
  );
}
