/** Sends presence heartbeats to the service, and the game or music that the main process has detected. */
import { disposables } from '../../kit/disposables.ts';
import { serialLane, systemClock, withTimeOut } from '../../kit/flow.ts';
import { isText, readRecord } from '../../kit/record.ts';
import { createStore, useStore } from '../../kit/store.ts';
import { desktop } from '../desktop.ts';
import { getApiGames } from '../operations/games.ts';
import {
  deleteApiUsersPresenceActivity,
  postApiUsersPresence,
  putApiUsersPresenceActivity,
} from '../operations/users.ts';

export const ACTIVITY_TYPES = { playing: '正在玩', listening: '正在听', watching: '正在看' } as const;

export interface PresenceActivity {
  type: keyof typeof ACTIVITY_TYPES;
  name: string;
  detail?: string;
  /** An object key, a local path or a data URL. */
  icon?: string;
}

/** The statuses that users can choose; other users appear as "online", "away" or "offline". */
export const PRESENCE_STATUSES = { online: '在线', invisible: '隐身', away: '离开' } as const;
export type PresenceStatus = keyof typeof PRESENCE_STATUSES;

export const isPresenceOnline = (status: string | undefined) => status === 'online' || status === 'away';
export const isPresenceAway = (status: string | undefined) => status === 'away';

/** `undefined` until the main process has first reported. */
const currentActivity = createStore<PresenceActivity | null | undefined>(undefined);
const detection = createStore<'detecting' | 'ready' | 'unavailable'>('detecting');
export const useCurrentActivity = () => useStore(currentActivity);
export const useActivityDetectionStatus = () => useStore(detection);

/** Parses an untrusted activity record; null if it isn't a known activity. */
export function parseMemberActivity(given: unknown): PresenceActivity | null {
  const record = readRecord(given);
  const { type, name, detail, icon } = readRecord(record?.data) ?? record ?? {};
  if (!Object.hasOwn(ACTIVITY_TYPES, String(type)) || !isText(name)) return null;
  return {
    type: type as PresenceActivity['type'],
    name: name.trim(),
    ...(isText(detail) && { detail: detail.trim() }),
    ...(isText(icon) && { icon }),
  };
}

/** "正在玩", "正在听" or "正在看", shown before the activity's name. */
export function activityVerb(activity: unknown): string | undefined {
  const known = parseMemberActivity(activity);
  return known ? ACTIVITY_TYPES[known.type] : undefined;
}

/** The timeout of one activity request, which blocks later ones. */
const ACTIVITY_LIMIT_MS = 10_000;

/** Failures are ignored: the next heartbeat or report tries again. */
const quietly = (request: Promise<unknown>) => request.catch(() => {});

/** Runs until the returned function is called. */
export function keepPresence(clock = systemClock): () => void {
  const owned = disposables();
  // Serialised, so that an out-of-order request can't restore an activity that has ended.
  const inTurn = serialLane();
  const tellActivity = (signal: AbortSignal): Promise<unknown> => {
    const body = currentActivity.get();
    return body ? putApiUsersPresenceActivity({ body, signal }) : deleteApiUsersPresenceActivity({ signal });
  };
  const sendActivity = () => inTurn(() => quietly(withTimeOut(ACTIVITY_LIMIT_MS, tellActivity, clock)));

  const beat = async () => {
    await quietly(postApiUsersPresence());
    if (currentActivity.get()) await sendActivity();
  };
  beat();
  owned.add(clock.every(60_000, beat));
  for (const event of ['visibilitychange', 'resume']) owned.listen(document, event, beat);
  for (const event of ['online', 'focus']) owned.listen(window, event, beat);
  if (desktop.appLifecycle) owned.add(desktop.appLifecycle.onResumed(beat));

  const { activity } = desktop;
  if (!activity) {
    detection.set('unavailable');
    return owned.dispose;
  }
  const detect = async () => {
    const games = (await getApiGames()).data.data;
    if (owned.disposed) return;
    const watched = games.flatMap(({ id, name, icon_url, process_names }) =>
      process_names?.length
        ? [{ gameId: String(id), gameName: name, icon: icon_url, processNames: process_names }]
        : [],
    );
    owned.add(
      activity.onDetected((report) => {
        detection.set('ready');
        currentActivity.set(parseMemberActivity(report));
        sendActivity();
      }),
    );
    activity.start(watched);
  };
  owned.add(() => activity.stop());
  detection.set('detecting');
  detect().catch((error) => {
    if (owned.disposed) return;
    detection.set('unavailable');
    console.warn('[Presence] 获取游戏列表失败，活动检测未启动:', error);
  });
  return owned.dispose;
}
