/*
 * Shows a shared companion inside a chat message, from a profile that is fetched when the card
 * appears. The profile decides which view is drawn: a full recommendation while the status is 1, a
 * skeleton during a fetch, a notice when the service is closed, or a button that loads again.
 * Reviews are a second query that starts only once the profile turns out to be open, so the
 * recommendation has to cope with them being absent. All views share one frame, which becomes a
 * real button when it is given a click handler.
 */
import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { clamp } from '../../../kit/clamp.ts';
import { StarIcon } from '../../../kit/display/icons.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { Skeleton } from '../../../kit/display/skeleton.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { Tooltip } from '../../../kit/layers/tooltip.tsx';
import { positiveId } from '../../../kit/positive-id.ts';
import { asNumber } from '../../../kit/record.ts';
import { type CompanionProfile, companionGet } from '../../../service/companion/companion.ts';
import {
  companionGameIds,
  companionGameInfo,
  useCompanionGameCatalog,
} from '../../../service/companion/service-games.ts';
import { GenderSign } from '../../../service/people/gender-sign.tsx';
import { UserAvatar } from '../../../service/people/user-avatar.tsx';

interface CompanionShareCardProps {
  coachId: number;
  /** Sent by the viewer. */
  isOwn: boolean;
  onOpen: (coachId: number) => void;
}

interface ReviewSummary {
  total: number;
  /** 0 to 5. */
  average: number;
  /** In percent. */
  positive_rate: number;
}

/**
 * Shared by both queries. Cards mounted within a minute reuse the cached answer, and a failure
 * shows at once and isn't requested again just because another card mounts. The meta entry has no
 * effect in the query library itself; it is there for code that reads it.
 */
const calm = { staleTime: 60_000, retry: false, retryOnMount: false, meta: { silent: true } };
const GAMES_SHOWN = 3;
/**
 * Takes unknown because the service may leave a count out. 12345 becomes "12,345", while
 * undefined, "12", 1.5 and -1 all become a dash.
 */
const countText = (count: unknown) =>
  Number.isInteger(count) && (count as number) >= 0 ? (count as number).toLocaleString('zh-CN') : '—';

/** The card of a shared companion, with their current profile. */
export function CompanionShareCard({ coachId, isOwn, onOpen }: CompanionShareCardProps) {
  // Used as a gate: undefined keeps the profile query off and disables the reload button below.
  const id = positiveId(coachId);
  const path = `/api/coaches/${coachId}`;
  const profile = useQuery({
    queryKey: ['companion-detail', coachId],
    queryFn: ({ signal }) => companionGet<CompanionProfile>(path, signal),
    enabled: id !== undefined,
    ...calm,
  });
  // A failed refetch leaves the earlier data in the cache, so the error state is checked first.
  // The id must match strictly, so an answer about another companion counts as no profile.
  const companion = !profile.isError && profile.data?.id === coachId ? profile.data : undefined;
  const isOpen = companion?.status === 1;
  // Only the summary numbers are used, so the smallest page is requested.
  const reviews = useQuery({
    queryKey: ['companion-share-reviews', coachId],
    queryFn: ({ signal }) => companionGet<ReviewSummary>(`${path}/reviews?page=1&page_size=1`, signal),
    enabled: isOpen,
    ...calm,
  });
  const source = isOwn ? '你发出了一个大神推荐' : '向你推荐了一位大神';

  // Checked before the fetching state, so a background refetch doesn't replace a visible
  // recommendation with the skeleton.
  if (isOpen)
    return (
      <Recommendation
        {...{ companion, source }}
        reviews={reviews.isError ? undefined : reviews.data}
        onOpen={() => onOpen(coachId)}
      />
    );
  // Uses isFetching so that a click on the reload button shows the skeleton too. With an invalid
  // id nothing is fetched, and control falls through to the last view.
  if (profile.isFetching && !companion) {
    return (
      <Card source={source} role="status" label="正在加载陪玩推荐">
        <div className="mt-3 flex gap-3">
          <Skeleton className="size-13 rounded-full" />
          <div className="grid grow content-center gap-2.5">
            <Skeleton className="h-3 w-2/5" />
            <Skeleton className="h-3" />
          </div>
        </div>
        <Skeleton className="mt-4 h-3 w-3/5" />
      </Card>
    );
  }
  // The profile did load, but its status isn't 1, so there is nothing to open or to retry.
  if (companion) {
    return (
      <Card source={source}>
        <Words title="该陪玩暂未开放服务" hint="服务恢复后可重新查看资料" />
      </Card>
    );
  }
  // Reached after a failure, a mismatched answer or an invalid id. refetch ignores the query's
  // enabled flag, so disabling the button is what stops a request for an invalid id.
  return (
    <Card source={source} label="重新加载陪玩推荐" disabled={!id} onClick={() => profile.refetch()}>
      <Words title="陪玩资料暂时无法加载" hint={id ? '点击重新加载' : '分享链接无效'} />
    </Card>
  );
}

interface CardProps {
  source: string;
  aside?: ReactNode;
  children: ReactNode;
  label?: string;
  role?: 'status';
  onClick?: () => void;
  disabled?: boolean;
}

function Card({ source, aside, children, label, role, onClick, disabled }: CardProps) {
  // Content of the clickable form has to be spans, because a button may not contain block elements
  // such as div. The hover style uses "enabled:", which a div never matches, so the static form
  // doesn't react to the pointer.
  const Ground = onClick ? 'button' : 'div';
  return (
    <Ground
      {...(onClick && { type: 'button', onClick, disabled })}
      role={role}
      aria-label={label}
      className="my-1 block w-90 max-w-full rounded-m bg-raised p-3.5 text-left transition enabled:hover:bg-hover"
    >
      <span className="flex justify-between gap-3 text-hint text-muted">
        {source}
        {aside}
      </span>
      {children}
    </Ground>
  );
}

function Words({ title, hint }: { title: string; hint: string }) {
  return (
    <>
      <b className="mt-2 block font-semibold">{title}</b>
      <span className="text-note text-muted">{hint}</span>
    </>
  );
}

interface RecommendationProps {
  companion: CompanionProfile;
  source: string;
  reviews: ReviewSummary | undefined;
  onOpen: () => void;
}

function Recommendation({ companion, source, reviews, onOpen }: RecommendationProps) {
  const name = companion.nickname?.trim() || 'ZOVO 战友';
  const service = companion.service_type || '陪玩服务';
  // The first non-blank source wins. Without a description, rank "Gold" and service "Voice" give
  // "Gold · Voice"; without a rank, the service stands alone.
  const about = companion.description?.trim() || (companion.rank?.trim() ? `${companion.rank} · ${service}` : service);
  // The rate is a percentage already, so it is limited to 0–100 and not multiplied.
  const positive = clamp(asNumber(reviews?.positive_rate) ?? 0, 0, 100);
  // Keeps "no reviews yet" apart from "not loaded": a total of 0 gives the text, missing reviews
  // give a dash, and a rate of 97.6 gives "98%".
  const rate = reviews?.total === 0 ? '暂无评价' : reviews ? `${positive.toFixed(0)}%` : '—';
  return (
    <Card
      source={source}
      label={`查看${name}的陪玩推荐`}
      onClick={onOpen}
      aside={
        <Tooltip label="近7天资料浏览次数">
          <span>最近浏览: {countText(companion.recent_views)}</span>
        </Tooltip>
      }
    >
      <span className="mt-3 flex gap-3">
        <UserAvatar avatar={companion.avatar} alt={`${name}头像`} className="size-13" />
        <span className="min-w-0 grow">
          <span className="flex items-center gap-1.5">
            <b className="truncate text-lead font-semibold">{name}</b>
            <GenderSign gender={companion.gender} />
            <Tooltip label="陪玩服务资料已通过平台审核">
              <span className="shrink-0">
                <Tag>考核认证</Tag>
              </span>
            </Tooltip>
          </span>
          <span className="line-clamp-2 text-note text-muted">{about}</span>
        </span>
      </span>
      <Games games={companion.game} />
      <span className="mt-3 flex items-center gap-2 border-t border-line pt-2.5 text-hint text-muted">
        好评率: {rate}
        <Stars reviews={reviews} />
        <span className="ml-auto">已服务: {countText(companion.total_orders)}次</span>
      </span>
    </Card>
  );
}

function Games({ games }: { games: string | undefined }) {
  const ids = companionGameIds(games);
  // Has to stay above the early return, since hooks must run in the same order on every render.
  const catalogue = useCompanionGameCatalog(ids);
  if (ids.length === 0) return null;
  return (
    <span className="mt-3 flex items-center gap-3 text-hint">
      {ids.slice(0, GAMES_SHOWN).map((game) => {
        const { id, name, icon } = companionGameInfo(game, catalogue);
        return (
          <span key={id} className="flex min-w-0 items-center gap-1.5">
            <Picture src={icon} className="size-5 rounded-[4px] object-cover" />
            <span className="truncate">{name}</span>
          </span>
        );
      })}
      {ids.length > GAMES_SHOWN && <span className="text-muted">+{ids.length - GAMES_SHOWN}</span>}
    </span>
  );
}

function Stars({ reviews }: { reviews: ReviewSummary | undefined }) {
  // With no reviews or a total of 0 the score is 0 and all stars are empty; the label tells the
  // two cases apart.
  const score = reviews?.total ? clamp(asNumber(reviews.average) ?? 0, 0, 5) : 0;
  const label = reviews?.total ? `${score.toFixed(1)}分，满分5分` : reviews ? '暂无评价' : '评分暂未获取';
  return (
    <span role="img" aria-label={label} className="flex text-warning">
      {[0, 1, 2, 3, 4].map((star) => (
        <span key={star} className="relative">
          <StarIcon className="size-3.5 text-faint" />
          <span className="absolute inset-0 overflow-hidden" style={{ width: `${clamp(score - star, 0, 1) * 100}%` }}>
            <StarIcon className="size-3.5 fill-current" />
          </span>
        </span>
      ))}
    </span>
  );
}
