import { useUser } from '../../service/session/current-user.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';

/** The viewer's user id; `settled` once the user query has finished. */
export function useViewer(): { viewerId: string | undefined; settled: boolean } {
  // Not `isPending`, which after a failure turns true again with every retry.
  const { data: user, isFetched } = useUser();
  return { viewerId: user?.id ? String(user.id) : getCurrentUserId(), settled: isFetched };
}
