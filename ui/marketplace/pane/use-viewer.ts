import { useUser } from '../../service/session/current-user.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';

/** Who looks at the pane; `settled` once the service has been asked. */
export function useViewer(): { viewerId: string | undefined; settled: boolean } {
  const { data: user, isPending } = useUser();
  return { viewerId: user?.id ? String(user.id) : getCurrentUserId(), settled: !isPending };
}
