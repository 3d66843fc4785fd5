/*
 * Connects one bounty's source to React and returns its data, its action state and what the viewer
 * may do now. The applicant query depends on the cached record, so both queries are built on each
 * render. Permissions are withheld during a fetch, after an error and while an action is pending.
 */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { useStore } from '../../../kit/store.ts';
import { useFailureText } from '../../../service/send-once.ts';
import { applicationsOf, BountyDetailSource } from './bounty-detail-source.ts';
import { gatedPermissions } from './detail-rules.ts';

export function useBountyDetail(id: number, viewerId: string | undefined) {
  const source = useMemo(() => new BountyDetailSource(id, viewerId), [id, viewerId]);
  // The cleanup hides the source again, so a replaced or unmounted one accepts no further actions.
  useEffect(() => source.show(), [source]);
  const { pending, notice, failure } = useStore(source.actions.state);
  const error = useFailureText(failure);
  const detail = useQuery(source.detailQuery());
  const applicants = useInfiniteQuery(source.applicantsQuery());
  const list = useMemo(() => applicationsOf(applicants.data), [applicants.data]);
  // Discards an answer that carries another bounty's id.
  const record = source.recordIn(detail.data);
  const ready = !detail.isFetching && !detail.isError && !pending;
  return {
    pending,
    notice,
    error,
    detail,
    record,
    applicants: { query: applicants, list, total: applicants.data?.pages[0]?.total },
    permissions: gatedPermissions(record, viewerId, { ready, now: Date.now() }),
    perform: source.perform,
  };
}

export type BountyDetail = ReturnType<typeof useBountyDetail>;
