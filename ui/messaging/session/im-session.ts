// The window's one connection to the chat cloud. It outlives the screens that use it.
import { disposables } from '../../kit/disposables.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import {
  type ChatClient,
  type ChatInstance,
  type ChatLibrary,
  EVENTS,
  type IMEvent,
  type IMEventData,
  imErrorCode,
  readEventData,
  TYPES,
} from './sdk.ts';

type Listener = () => void;
type Unsubscribe = () => void;

/** The login error code for a user who is already signed in. */
const REPEATED_LOGIN = 2025;

export interface IMSession {
  initIM(sdkAppId: number): Promise<ChatClient>;
  loginIM(userId: string, userSig: string): Promise<void>;
  logoutIM(): Promise<void>;
  /** The client, signed in or not; undefined before the first login and after a logout. */
  getIM(): ChatClient | undefined;
  isIMReady(): boolean;
  /** Whether another login of this account, or the service, ended the session; automatic login is then disabled. */
  isIMRecoveryBlocked(): boolean;
  /** Changes with every logout. */
  getIMSessionEpoch(): number;
  /** Runs once: now when the session is ready, else when it becomes ready. */
  onIMReady(listener: Listener): Unsubscribe;
  onIMNotReady(listener: Listener): Unsubscribe;
  onUserSigExpired(listener: Listener): Unsubscribe;
  /**
   * Subscribes to an SDK event until the returned function is called, across reconnects and new logins.
   * `owned.add(onIMEvent('MESSAGE_RECEIVED', (messages) => …));`
   */
  onIMEvent<E extends IMEvent>(event: E, handler: (data: IMEventData<E>) => void): Unsubscribe;
  readonly readiness: Observable<boolean>;
}

/** Listeners in subscription order; the same function may be added twice. */
function listeners<T = void>() {
  const entries = new Set<(value: T) => void>();
  return {
    add(listener: (value: T) => void): Unsubscribe {
      const entry = (value: T) => listener(value);
      entries.add(entry);
      return () => entries.delete(entry);
    },
    call(value: T) {
      for (const entry of entries) {
        try {
          entry(value);
        } catch (error) {
          // A listener that throws must not block the others.
          reportError(error);
        }
      }
    },
  };
}

export function createIMSession(load: () => Promise<ChatLibrary>): IMSession {
  const readiness = createStore(false);
  const becameReady = listeners();
  const notReady = listeners();
  const userSigExpired = listeners();
  const eventNames = Object.keys(EVENTS) as IMEvent[];
  const events = new Map(eventNames.map((event) => [event, listeners<unknown>()]));

  let instance: ChatInstance | undefined;
  /** The listeners on the SDK instance. It is a singleton, so leftover listeners would fire after the next login. */
  let attached = disposables();
  let pendingLogin: Promise<void> | undefined;
  let pendingLogout: Promise<void> | undefined;
  let epoch = 0;
  let kickedOut = false;
  let recoveryBlocked = false;

  function becomeReady() {
    kickedOut = false;
    recoveryBlocked = false;
    readiness.set(true);
    becameReady.call();
  }

  const own: { [E in IMEvent]?: (data: IMEventData<E>) => void } = {
    SDK_READY: becomeReady,
    SDK_NOT_READY() {
      readiness.set(false);
      if (!kickedOut) notReady.call();
    },
    KICKED_OUT(data) {
      const isExpiry = data?.type === String(TYPES.KICKED_OUT_USERSIG_EXPIRED);
      pendingLogin = undefined;
      kickedOut = true;
      recoveryBlocked = !isExpiry;
      readiness.set(false);
      if (isExpiry) userSigExpired.call();
    },
  };

  function attach(client: ChatInstance) {
    const born = epoch;
    attached = disposables();
    for (const event of eventNames) {
      const handler = (message?: { data: unknown }) => {
        if (epoch !== born) return;
        const data = readEventData(event, message?.data);
        (own[event] as ((data: unknown) => void) | undefined)?.(data);
        events.get(event)?.call(data);
      };
      client.on(EVENTS[event], handler);
      attached.add(() => client.off(EVENTS[event], handler));
    }
    // Level 0 would print the login signature to the console.
    client.setLogLevel(1);
  }

  async function signOutQuietly(client: ChatInstance) {
    try {
      await client.logout();
    } catch {}
  }

  async function signIn(client: ChatInstance, userID: string, userSig: string) {
    // After its credentials expire the SDK still counts as signed in, and would skip the login.
    if (kickedOut) await signOutQuietly(client);
    try {
      await client.login({ userID, userSig });
    } catch (error) {
      if (imErrorCode(error) !== REPEATED_LOGIN) throw error;
    }
  }

  async function leave(client: ChatInstance) {
    try {
      await pendingLogin?.catch(() => {});
      await client.logout();
    } finally {
      attached.dispose();
      try {
        await client.destroy();
      } catch {}
      instance = undefined;
      pendingLogin = undefined;
      pendingLogout = undefined;
      kickedOut = false;
      recoveryBlocked = false;
    }
  }

  return {
    readiness,
    getIM: () => instance,
    isIMReady: readiness.get,
    isIMRecoveryBlocked: () => recoveryBlocked,
    getIMSessionEpoch: () => epoch,

    async initIM(sdkAppId) {
      const library = await load();
      await pendingLogout?.catch(() => {});
      if (!instance) {
        instance = library.create({ SDKAppID: sdkAppId });
        attach(instance);
      }
      return instance;
    },

    async loginIM(userId, userSig) {
      if (pendingLogout) throw new Error('IM 正在退出登录');
      if (!instance) throw new Error('IM 未初始化');
      if (readiness.get()) return;
      if (pendingLogin) return pendingLogin;
      const client = instance;
      const login = signIn(client, userId, userSig).finally(() => {
        if (pendingLogin !== login) return;
        pendingLogin = undefined;
        // A login while the SDK is still signed in succeeds without another event.
        if (!pendingLogout && !readiness.get() && client.isReady()) becomeReady();
      });
      pendingLogin = login;
      return login;
    },

    logoutIM() {
      if (pendingLogout) return pendingLogout;
      epoch += 1;
      readiness.set(false);
      if (!instance) return Promise.resolve();
      pendingLogout = leave(instance);
      return pendingLogout;
    },

    onIMReady(listener) {
      if (readiness.get()) {
        listener();
        return () => {};
      }
      const unsubscribe = becameReady.add(() => {
        unsubscribe();
        listener();
      });
      return unsubscribe;
    },
    onIMNotReady: notReady.add,
    onUserSigExpired: userSigExpired.add,
    onIMEvent: (event, handler) => (events.get(event) as ReturnType<typeof listeners<never>>).add(handler),
  };
}
