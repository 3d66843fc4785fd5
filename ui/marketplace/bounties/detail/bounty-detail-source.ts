/** The queries and actions of one bounty for one viewer. Another bounty or viewer gets a new instance. */
import { type InfiniteData, infiniteQueryOptions, type QueryKey, queryOptions } from '@tanstack/react-query';
import { positiveId } from '../../../kit/positive-id.ts';
import { recordsOf } from '../../../kit/record.ts';
import { companionRead, type PagedList } from '../../../service/companion/companion.ts';
import { queryClient, refreshQueries } from '../../../service/query-client.ts';
import type { RecordActions } from '../../parts/record-actions.ts';
import { BOUNTY_POLL_MS, type Bounty } from '../bounty.ts';
import {
  BOUNTY_ACTION_NOTICES,
  type BountyAction,
  type BountyActionBody,
  bountyActionsOn,
  sendBountyAction,
} from '../bounty-actions.ts';
import { type BountyApplication, publicApplication } from '../bounty-application.ts';
import { checkAction, isLiveBountyStatus, permissionsOf } from './detail-rules.ts';

/**
 * The number of applicants one public page asks for. The same number decides in applicantsQuery
 * whether a further page exists, so both uses must agree.
 */
const PAGE_SIZE = 20;
/**
 * With a stale time of zero, cached data is shown but refetched on mount and on window focus. A
 * failed read becomes an error at once, because there are no retries.
 */
const READING = { staleTime: 0, refetchOnWindowFocus: true, retry: false, meta: { silent: true } };

interface ApplicantPage {
  list: BountyApplication[];
  total: number | undefined;
  hasNext: boolean;
}

/** Deduplicated: a new application can push another onto the next page. */
export const applicationsOf = (data: InfiniteData<ApplicantPage> | undefined): BountyApplication[] => [
  ...new Map(data?.pages.flatMap(({ list }) => list).map((one) => [one.id, one])).values(),
];

/**
 * False for a key that was never fetched, during any fetch, and after a failed one. perform relies
 * on this to refuse decisions based on data that is about to change.
 */
function isSettled(queryKey: QueryKey): boolean {
  const state = queryClient.getQueryState(queryKey);
  return state?.status === 'success' && state.fetchStatus === 'idle';
}

export class BountyDetailSource {
  readonly actions: RecordActions<BountyAction>;
  readonly #id: number;
  readonly #viewerId: string | undefined;
  /**
   * The id comes before the viewer, so the prefix ['bounty-detail', id] matches the copies of all
   * viewers. #adopt depends on that order.
   */
  readonly #detailKey: QueryKey;
  /** The number of successful actions: a fetch that started before one of them is stale. */
  #mutations = 0;
  /**
   * While this is false, perform returns false without sending anything.
   */
  #shown = false;

  constructor(id: number, viewerId: string | undefined) {
    this.#id = id;
    this.#viewerId = viewerId;
    this.#detailKey = ['bounty-detail', id, viewerId ?? 'anonymous'];
    this.actions = bountyActionsOn(id, viewerId);
  }

  /** Enables actions until the returned function is called. */
  show(): () => void {
    this.#shown = true;
    const hide = this.actions.show();
    return () => {
      this.#shown = false;
      hide();
    };
  }

  /** Ignores a record that belongs to another bounty. */
  recordIn(answer: Bounty | undefined): Bounty | undefined {
    return answer?.id === this.#id ? answer : undefined;
  }

  /**
   * Reads the cache on each access instead of keeping a copy, so polls and adopted answers are
   * seen at once. Undefined until the first successful read.
   */
  get #record(): Bounty | undefined {
    return this.recordIn(queryClient.getQueryData(this.#detailKey));
  }

  /**
   * Polling stops during an action, once the status can no longer change, and while there is no
   * record. It is an arrow function because the queries call it detached from the instance.
   */
  readonly #pollInterval = () =>
    isLiveBountyStatus(this.#record?.status) && !this.actions.state.get().pending ? BOUNTY_POLL_MS : false;

  detailQuery() {
    return queryOptions({
      ...READING,
      queryKey: this.#detailKey,
      queryFn: async ({ signal }) => {
        // Remembered before the request, to be compared with the counter once the answer arrives.
        const before = this.#mutations;
        const answer = await companionRead<Bounty>(`/api/bounties/${this.#id}`, signal);
        // If an action succeeded meanwhile, the answer may describe the state before it. The
        // cached record then wins, and the answer is used only if nothing is cached.
        return before === this.#mutations ? answer : (this.#record ?? answer);
      },
      enabled: positiveId(this.#id) !== undefined,
      refetchInterval: this.#pollInterval,
    });
  }

  /** The publisher gets the whole list with its messages; other viewers get public pages. */
  applicantsQuery() {
    // The role comes from the cached record, so the query must be built again after the record
    // loads. Its key then moves from 'public' to 'owner', which keeps full and public lists apart
    // in the cache.
    const record = this.#record;
    const { owner } = permissionsOf(record, this.#viewerId);
    return infiniteQueryOptions({
      ...READING,
      queryKey: ['bounty-applications', this.#id, this.#viewerId ?? 'anonymous', owner ? 'owner' : 'public'],
      queryFn: async ({ pageParam: page, signal }): Promise<ApplicantPage> => {
        const path = owner ? 'applications' : `applicants?page=${page}&page_size=${PAGE_SIZE}`;
        const answer = await companionRead<PagedList<BountyApplication>>(`/api/bounties/${this.#id}/${path}`, signal);
        const list = recordsOf(answer.list);
        // The publisher's path has no page parameter, so the one answer is the whole list and its
        // length is the total.
        if (owner) return { list, total: list.length, hasNext: false };
        // With a total of 45, page 2 covers 40 and another page follows; page 3 covers 60 and ends
        // the list. An empty page also ends it, whatever the total says, and a missing total
        // counts as 0.
        const hasNext = list.length > 0 && page * PAGE_SIZE < (answer.total ?? 0);
        return { list: list.map(publicApplication), total: answer.total, hasNext };
      },
      initialPageParam: 1,
      getNextPageParam: (last, _all, page) => (last.hasNext ? page + 1 : undefined),
      enabled: record !== undefined && queryClient.getQueryState(this.#detailKey)?.status !== 'error',
      refetchInterval: this.#pollInterval,
    });
  }

  /** Runs one action at a time, and returns whether it succeeded. Stays pending until the refetches end. */
  readonly perform = async (action: BountyAction, given: BountyActionBody = {}): Promise<boolean> => {
    if (!this.#shown || this.actions.state.get().pending) return false;
    // Taken once, so that the check and the refetch concern the same list even if the role changes
    // in between.
    const listKey = this.applicantsQuery().queryKey;
    // An unsettled list is passed as empty, so a selection is refused until the list is current.
    const checked = checkAction(action, given, {
      record: this.#record,
      viewerId: this.#viewerId,
      syncing: !isSettled(this.#detailKey),
      applications: isSettled(listKey) ? applicationsOf(queryClient.getQueryData(listKey)) : [],
    });
    if ('refusal' in checked) {
      this.actions.fail(new Error(checked.refusal));
      return false;
    }
    const source = { record: this.detailQuery(), applicantsKey: listKey };
    // The answer is adopted as part of the action itself, so the cached record is already updated
    // when the action resolves.
    const act = async () => this.#adopt(await sendBountyAction(this.#id, action, checked.body, source));
    return this.actions.run(action, act, {
      notice: BOUNTY_ACTION_NOTICES[action],
      refetch: () => refreshQueries(this.#detailKey, listKey),
    });
  };

  async #adopt(answer: Bounty | undefined): Promise<void> {
    // Raised before the first await, so a read that ends during the cancellation already counts as
    // stale.
    this.#mutations += 1;
    const queryKey = ['bounty-detail', this.#id];
    // Without this, a running read could overwrite the record that is written below.
    await queryClient.cancelQueries({ queryKey });
    // Only marks the copies as stale. Fetching here would compete with the write that follows.
    await queryClient.invalidateQueries({ queryKey, refetchType: 'none' });
    // Merges the answer into the cached record. An empty nickname or avatar in the answer keeps
    // the old one. Without a cached record the updater returns undefined, which leaves the cache
    // as it is.
    queryClient.setQueryData<Bounty>(
      this.#detailKey,
      (old) =>
        old && {
          ...old,
          ...answer,
          publisher_nickname: answer?.publisher_nickname || old.publisher_nickname,
          publisher_avatar: answer?.publisher_avatar || old.publisher_avatar,
          publisher_profile: answer?.publisher_profile ?? old.publisher_profile,
        },
    );
    // These shorter keys also reach other viewers' copies and both kinds of applicant list.
    await refreshQueries(queryKey, ['bounty-applications', this.#id], ['service-bounties']);
  }
}
