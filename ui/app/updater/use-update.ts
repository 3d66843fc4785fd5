/*
 * Gathers the desktop updater's separate events into one state object. The hook subscribes on
 * mount, then asks for the current state once, and removes its subscriptions on unmount. Without
 * an updater the state remains 'checking'.
 */
import { useEffect, useState } from 'react';
import type { UpdateInfo, UpdateProgress } from '../../../bridge/payloads.ts';
import { disposables } from '../../kit/disposables.ts';
import { desktop } from '../../service/desktop.ts';

/** The update's state; fields from earlier stages are kept. */
export interface Update {
  status: 'checking' | 'latest' | 'available' | 'progress' | 'downloaded' | 'error';
  info?: UpdateInfo;
  progress?: UpdateProgress;
  message?: string;
  /** Already downloaded, so a retry needn't check for the update again. */
  installable?: boolean;
}

export function useUpdate(): Update {
  const [update, setUpdate] = useState<Update>({ status: 'checking' });
  useEffect(() => {
    const { updater } = desktop;
    if (!updater) return;
    const owned = disposables();
    // Merges into the latest state, so a progress event, which carries no version information,
    // leaves info in place.
    const change = (next: Update) => setUpdate((now) => ({ ...now, ...next }));
    owned.add(updater.onUpdateChecking(() => change({ status: 'checking' })));
    owned.add(updater.onUpdateNotAvailable(() => change({ status: 'latest' })));
    // Replaces the state instead of merging: progress, message and installable belong to an
    // earlier attempt and would otherwise make a retry install rather than check.
    owned.add(updater.onUpdateAvailable((info) => setUpdate({ status: 'available', info })));
    owned.add(updater.onUpdateProgress((progress) => change({ status: 'progress', progress })));
    owned.add(updater.onUpdateDownloaded(() => change({ status: 'downloaded', installable: true })));
    owned.add(updater.onUpdateError(({ message }) => change({ status: 'error', message })));
    // Catch up on events sent before the page subscribed.
    void updater.getState().then((state) => state && change(state));
    return owned.dispose;
  }, []);
  return update;
}
