import { createStore, type Observable } from '../../kit/store.ts';
import type { IMSession } from './im-session.ts';
import { NET_STATE } from './sdk.ts';

/** True while the chat is known to be unreachable: after a kick-out or a failed login, and while offline. */
interface Outage extends Observable<boolean> {
  loginFailed(): void;
}

export function watchOutage(
  session: Pick<IMSession, 'onIMEvent' | 'readiness' | 'isIMReady' | 'isIMRecoveryBlocked'>,
): Outage {
  const { get, subscribe, set } = createStore(false);
  session.readiness.subscribe(() => session.isIMReady() && set(false));
  session.onIMEvent('KICKED_OUT', () => session.isIMRecoveryBlocked() && set(true));
  session.onIMEvent('NET_STATE_CHANGE', ({ code }) => {
    if (code === NET_STATE.disconnected) set(true);
    if (code === NET_STATE.connected && session.isIMReady()) set(false);
  });
  return { get, subscribe, loginFailed: () => !session.isIMReady() && set(true) };
}
