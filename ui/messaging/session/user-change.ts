import { withTimeOut } from '../../kit/flow.ts';
import { getCurrentUserId } from '../../service/session/tokens.ts';
import type { IMSession } from './im-session.ts';

/**
 * A window may outlive its user's logout. Once another user signs in, it must not act for the previous user or show
 * their data, so it leaves the chat and reloads. Returns the check, to run after a login in this window.
 *
 * The chat window stays open while nobody is signed in. It passes `onLeave`, which must hide the page at once, and then
 * reloads after every logout and login.
 */
export function watchUserChange(session: IMSession, reload: () => void, onLeave?: () => void): () => Promise<void> {
  let owner = getCurrentUserId();
  const check = async () => {
    const user = getCurrentUserId();
    if (user === owner || !(user || onLeave)) return;
    const former = owner;
    owner = user;
    if (!former && !onLeave) return;
    onLeave?.();
    // With a timeout, so that a dead connection can't keep the previous user's page on screen.
    await withTimeOut(2000, () => session.logoutIM()).catch(() => {});
    reload();
  };
  window.addEventListener('storage', check);
  window.addEventListener('session:ended', check);
  return check;
}
