// Keeps the window's chat session signed in while a screen needs it. Several drivers may run at once.
import { disposables } from '../../kit/disposables.ts';
import { backOff, type Clock, systemClock } from '../../kit/flow.ts';
import { getErrorMessage } from '../../service/client.ts';
import { desktop } from '../../service/desktop.ts';
import { resetStartupAdvertisementSession } from '../../service/promotions/advertisement-gating.ts';
import { hasToken } from '../../service/session/tokens.ts';
import type { UserSigCache, UserSigCredentials } from '../../service/session/user-sig.ts';
import { toast } from '../../service/window/toast-store.ts';
import type { IMSession } from './im-session.ts';
import { imErrorCode } from './sdk.ts';

/**
 * A login refused with one of these codes is tried once more with a new signature. The type admits
 * undefined so that the result of `imErrorCode` can be looked up directly.
 */
const USERSIG_INVALID_CODES: ReadonlySet<number | undefined> = new Set([70001, 70052, 3004]);

const UNREACHABLE = '无法连接聊天服务，请检查网络';
const RENEWAL_CHECK = 600_000;
/**
 * Milliseconds to wait by number of failures: 1000, 2000, 4000, 8000, then 16000 from the fifth
 * on.
 */
const waitAfter = backOff(1000, 16_000);

export interface IMDriver {
  /** Signs in, even after a kick-out. Never rejects. */
  connect(): Promise<void>;
  /** Ends the session for this window. */
  logout(): Promise<void>;
  /**
   * Stops this driver's timers and listeners but leaves the session signed in, since other screens
   * may be using it.
   */
  dispose(): void;
}

interface IMDriverDeps {
  session: IMSession;
  credentials: typeof UserSigCache;
  clock?: Clock;
  /** Called with the last failure's text, and with undefined once it is resolved. */
  onError(message: string | undefined): void;
}

/** SDK and browser errors are English and technical, so only our own texts are shown. */
function textOf(error: unknown, other = getErrorMessage(error, UNREACHABLE)): string {
  if (!(error instanceof Error) || !error.message) return other;
  return imErrorCode(error) === undefined && /\p{Script=Han}/u.test(error.message) ? error.message : UNREACHABLE;
}

export function startIMDriver({ session, credentials, clock = systemClock, onError }: IMDriverDeps): IMDriver {
  const owned = disposables();
  // Counts failed recoveries only, not the first connection, and returns to 0 whenever the session
  // becomes ready.
  let failures = 0;
  let recovering = false;
  let expiryHandling = false;
  let renewing = false;
  let cancelRetry: (() => void) | undefined;
  /** The session epoch in which the first connection failed, perhaps before there was a client to recover. */
  let failedEpoch: number | undefined;

  /** Returns a check for after each await: whether the driver was disposed or a logout happened since. */
  const watch = () => {
    const epoch = session.getIMSessionEpoch();
    return () => owned.disposed || session.getIMSessionEpoch() !== epoch;
  };

  async function loginWithUserSig({ user_id, user_sig }: UserSigCredentials, isOver: () => boolean) {
    // Callers may have waited for the credentials, so a logout or disposal during that time is
    // noticed here.
    if (isOver()) return;
    try {
      await session.loginIM(user_id, user_sig);
    } catch (error) {
      const code = imErrorCode(error);
      if (!USERSIG_INVALID_CODES.has(code)) throw error;
      console.warn('[IM] UserSig 失效触发重试，code =', code);
      credentials.clearCachedUserSig();
      // This second attempt is outside the `try`, so another refusal goes to the caller instead of
      // looping.
      const fresh = await credentials.fetchFreshUserSig();
      if (!isOver()) await session.loginIM(fresh.user_id, fresh.user_sig);
    }
  }

  // Unlike `recover`, this doesn't ask whether recovery is blocked, which is why it can sign in
  // after a kick-out.
  async function connect() {
    const isOver = watch();
    try {
      const { sig } = await credentials.ensureUserSig();
      if (isOver()) return;
      await session.initIM(sig.sdk_app_id);
      await loginWithUserSig(sig, isOver);
    } catch (error) {
      if (isOver()) return;
      const message = textOf(error, 'IM 初始化失败');
      onError(message);
      toast('error', `IM 连接失败：${message}`);
      // Must be set before `schedule`: if the credentials could not be fetched there is no client
      // yet, and `isPointless` would turn the retry down.
      failedEpoch = session.getIMSessionEpoch();
      schedule('首次连接失败', waitAfter(1));
    }
  }

  function retryAfter(delay: number, reason: string) {
    cancelRetry?.();
    cancelRetry = clock.after(delay, () => {
      // Left in place, the spent timer would make `schedule` ignore every later trigger.
      cancelRetry = undefined;
      recover(reason);
    });
  }

  // No retry is due when the session is ready, blocked by a kick-out, or has no client. The
  // exception is a first connection that failed in this epoch; a logout raises the epoch and so
  // ends that exception.
  const isPointless = () =>
    session.isIMReady() ||
    session.isIMRecoveryBlocked() ||
    !(session.getIM() || session.getIMSessionEpoch() === failedEpoch);

  // A waiting retry keeps its time, so repeated focus or online events can't shorten the back-off.
  function schedule(reason: string, delay: number) {
    if (!owned.disposed && !isPointless() && !cancelRetry) retryAfter(delay, reason);
  }

  async function recover(reason: string) {
    // Checked again when the timer fires, because the SDK or another driver may have signed in
    // meanwhile.
    if (owned.disposed || recovering || isPointless() || !hasToken()) return;
    const isOver = watch();
    recovering = true;
    try {
      const { sig } = await credentials.ensureUserSig();
      if (isOver()) return;
      await session.initIM(sig.sdk_app_id);
      await loginWithUserSig(sig, isOver);
      if (!isOver()) console.info('[IM] 连接已恢复，触发原因：', reason);
    } catch (error) {
      // If another driver got the session ready in the meantime, this failure no longer matters
      // and isn't shown.
      if (isOver() || session.isIMReady()) return;
      const message = textOf(error);
      onError(message);
      failures += 1;
      const delay = waitAfter(failures);
      console.warn(`[IM] ${delay}ms 后重试连接：`, error);
      if (hasToken()) retryAfter(delay, '退避重试');
    } finally {
      recovering = false;
    }
  }

  async function signInAgain() {
    if (owned.disposed || expiryHandling) return;
    if (!hasToken()) {
      toast('error', '登录已失效，请重新登录');
      desktop.auth?.logout();
      return;
    }
    const isOver = watch();
    expiryHandling = true;
    try {
      credentials.clearCachedUserSig();
      // The fetch finishes before `loginWithUserSig` starts, whose first check then catches a
      // logout made during it.
      await loginWithUserSig(await credentials.fetchFreshUserSig(), isOver);
      if (!isOver()) toast('info', 'IM 连接已恢复');
    } catch (error) {
      if (isOver()) return;
      const message = textOf(error, 'IM 重新登录失败');
      onError(message);
      if ((error as { status?: number } | undefined)?.status === 401) desktop.auth?.logout();
      else toast('error', `IM 重连失败：${message}`);
    } finally {
      expiryHandling = false;
    }
  }

  async function renew() {
    // While the session is ready, `loginIM` returns at once, so a renewal fetches new credentials
    // without a new SDK login.
    if (renewing || expiryHandling || !session.isIMReady() || !credentials.shouldRefreshUserSig()) return;
    const isOver = watch();
    renewing = true;
    try {
      await loginWithUserSig(await credentials.fetchFreshUserSig(), isOver);
    } catch (error) {
      console.warn('[IM] 主动续期 UserSig 失败：', error);
    } finally {
      renewing = false;
    }
  }

  // Any successful login clears the error, whether by this driver, another one or the SDK itself.
  owned.add(
    session.readiness.subscribe(() => {
      if (!session.isIMReady()) return;
      failures = 0;
      onError(undefined);
    }),
  );
  // The half second lets the SDK repair a short drop itself; `recover` then finds the session
  // ready and does nothing.
  owned.add(session.onIMNotReady(() => schedule('SDK_NOT_READY', 500)));
  owned.add(session.onUserSigExpired(signInAgain));
  owned.listen(document, 'visibilitychange', () => {
    if (document.visibilityState === 'visible') schedule('visibilitychange', 500);
  });
  owned.listen(window, 'online', () => schedule('online', 0));
  owned.listen(window, 'focus', () => schedule('focus', 0));
  // Wrapped in a function so that disposal cancels the timer waiting at that moment, not the one
  // known now.
  owned.add(() => cancelRetry?.());
  if (hasToken()) {
    owned.add(clock.every(RENEWAL_CHECK, renew));
    connect();
  }

  return {
    connect,
    dispose: owned.dispose,
    async logout() {
      // Disposing first keeps this driver from treating its own logout as a lost connection.
      owned.dispose();
      resetStartupAdvertisementSession();
      credentials.clearCachedUserSig();
      await session.logoutIM();
    },
  };
}
