// This window's chat: one session for all its screens.
import { useCallback, useEffect, useRef, useState } from 'react';
import { useStore } from '../../kit/store.ts';
import { UserSigCache } from '../../service/session/user-sig.ts';
import { type IMDriver, startIMDriver } from './im-driver.ts';
import { createIMSession } from './im-session.ts';
import { watchOutage } from './outage.ts';
import { type ChatClient, loadChat } from './sdk.ts';
import { watchUserChange } from './user-change.ts';

export const imSession = createIMSession(loadChat);
export const { getIM, onIMReady, onIMEvent } = imSession;

export const imOutage = watchOutage(imSession);

const drivers = new Set<IMDriver>();

/** A manual reconnect, which also signs in again after a kick-out. */
export async function reconnectIM(): Promise<void> {
  const [driver] = drivers;
  await driver?.connect();
}

let checkUser: (() => Promise<void>) | undefined;

/** Leaves the page once its user has changed. The chat window passes `onLeave` before its first `useIM`. */
export function watchUser(onLeave?: () => void): void {
  checkUser ??= watchUserChange(imSession, () => location.reload(), onLeave);
  void checkUser();
}

/** The result of `useIM`. */
interface IMConnection {
  /** The signed-in client while `ready`. */
  im: ChatClient | undefined;
  ready: boolean;
  /** Text of the last failure. */
  error: string | undefined;
  /** Signs this window out of the chat. */
  logout(): Promise<void>;
}

/** Keeps this window signed in to the chat while the component is shown. */
export function useIM(): IMConnection {
  const ready = useStore(imSession.readiness);
  const [error, setError] = useState<string>();
  const driver = useRef<IMDriver>(undefined);

  useEffect(() => {
    watchUser();
    const started = startIMDriver({
      session: imSession,
      credentials: UserSigCache,
      onError(message) {
        setError(message);
        if (message) imOutage.loginFailed();
      },
    });
    driver.current = started;
    drivers.add(started);
    return () => {
      drivers.delete(started);
      started.dispose();
    };
  }, []);

  const logout = useCallback(async () => driver.current?.logout(), []);
  return { im: ready ? getIM() : undefined, ready, error, logout };
}
