/*
 * Loads one companion's profile and hands it to the booking view inside a dialog. The query result
 * becomes a person only if it belongs to the requested companion and is approved; otherwise a
 * notice with a retry button takes its place.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { LoadingState } from '../../../kit/display/loading-state.tsx';
import { CompanionDetails, CompanionDialog } from '../../../screens.ts';
import { type CompanionProfile, companionError, companionGet } from '../../../service/companion/companion.ts';
import { toCompanionPerson } from '../../../service/companion/companion-person.ts';
import { createCompanionOrder } from '../../../service/companion/order-requests.ts';

const APPROVED = 1;

/** A companion's services and their booking, opened from a member's card. */
export function CompanionDetailModal({ coachId, onClose }: { coachId: number; onClose: () => void }) {
  // The key remounts the content for another companion, so no state of a booking that was begun
  // carries over.
  return (
    <CompanionDialog title="战友详情" profile onClose={onClose}>
      <Companion key={coachId} coachId={coachId} />
    </CompanionDialog>
  );
}

function Companion({ coachId }: { coachId: number }) {
  const { data, error, isPending, refetch } = useQuery({
    queryKey: ['companion-detail', coachId],
    // Passing the signal on lets the query cancel the request when the dialog closes before the
    // answer arrives.
    queryFn: ({ signal }) => companionGet<CompanionProfile | null>(`/api/coaches/${coachId}`, signal),
    retry: false,
    // The user pays on a phone and comes back: a refetch on focus must not remove the payment from the screen.
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
    meta: { silent: true },
  });
  // Memoized so that the booking view gets the same person object on each render until the data
  // changes.
  const person = useMemo(
    () => (data?.id === coachId && data.status === APPROVED ? toCompanionPerson(data) : undefined),
    [data, coachId],
  );

  if (isPending) return <LoadingState className="grow">正在加载陪玩服务…</LoadingState>;
  // A null answer or an unapproved profile is not an error, so it gets the text saying that the
  // service isn't open.
  if (error || !person) {
    return (
      <FailedState
        title={error ? companionError(error) : '该用户暂未开放陪玩服务'}
        onRetry={refetch}
        retryText="重新加载"
        className="grow"
      />
    );
  }
  return (
    <CompanionDetails
      person={person}
      chatUserId={person.userId}
      onSubmit={(...booking) => createCompanionOrder(person, ...booking)}
    />
  );
}
