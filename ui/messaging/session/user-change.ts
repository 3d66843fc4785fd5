import { withTimeOut } from '../../kit/flow.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';
import type { IMSession } from './im-session.ts';

/**
 * A window may outlive its user's logout. Once another user has signed in, it must neither act for the former one nor
 * keep anything of theirs on screen: it leaves the chat and starts anew. Returns the check, for a login in this window.
 */
export function watchUserChange(session: IMSession, reload: () => void): () => Promise<void> {
  let owner = getCurrentUserId();
  const check = async () => {
    const user = getCurrentUserId();
    if (!user || user === owner) return;
    const former = owner;
    owner = user;
    if (!former) return;
    // A dead connection can't keep the former user's page.
    await withTimeOut(2000, () => session.logoutIM()).catch(() => {});
    reload();
  };
  window.addEventListener('storage', check);
  return check;
}
