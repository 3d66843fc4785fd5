// Where a direct conversation began: the guild and channel are sent with its messages and stored per peer.
import { disposables } from '../kit/disposables.ts';
import { readRecord, trimmedText } from '../kit/record.ts';
import { desktop } from '../service/desktop.ts';
import { readStored, writeStored } from '../service/storage.ts';
import { tellWindow } from '../service/window/window-events.ts';
import type { IMMessage } from './session/sdk.ts';

export interface DirectMessageOrigin {
  guildId: string;
  guildName: string;
  channelId?: string;
  channelName?: string;
  /** Epoch milliseconds at which it was set. */
  updatedAt: number;
}

const UPDATED = 'chat:direct-message-origin-updated';
const CUSTOM_DATA_KEY = 'zovoDirectMessageOrigin';
const ID_LIMIT = 128;
const NAME_LIMIT = 100;
const KEPT_PEERS = 100;

const storageKey = (viewerId: string) => `zovo:direct-message-origins:v1:${encodeURIComponent(viewerId)}`;
const cut = (value: unknown, limit: number) => trimmedText(value).slice(0, limit);

function normalize(value: unknown): DirectMessageOrigin | undefined {
  const record = readRecord(value) ?? {};
  const guildId = cut(record.guildId, ID_LIMIT);
  const guildName = cut(record.guildName, NAME_LIMIT);
  if (!guildId || !guildName) return undefined;
  const channelId = cut(record.channelId, ID_LIMIT);
  const channelName = cut(record.channelName, NAME_LIMIT);
  const updatedAt = Number(record.updatedAt);
  return {
    guildId,
    guildName,
    ...(channelId && { channelId }),
    ...(channelName && { channelName }),
    updatedAt: Number.isFinite(updatedAt) && updatedAt > 0 ? updatedAt : Date.now(),
  };
}

function readOrigins(viewerId: string): Map<string, DirectMessageOrigin> {
  const origins = new Map<string, DirectMessageOrigin>();
  for (const [peerId, stored] of Object.entries(readRecord(readStored(storageKey(viewerId))) ?? {})) {
    const origin = normalize(stored);
    if (origin) origins.set(peerId, origin);
  }
  return origins;
}

export const getDirectMessageOrigin = (viewerId: string, peerId: string): DirectMessageOrigin | undefined =>
  readOrigins(viewerId.trim()).get(peerId.trim());

/** Stores the origin unless the stored one is newer; returns the one in effect. */
function remember(viewer: string, peer: string, value: unknown): DirectMessageOrigin | undefined {
  const [viewerId, peerId, origin] = [cut(viewer, ID_LIMIT), cut(peer, ID_LIMIT), normalize(value)];
  if (!viewerId || !peerId || !origin) return undefined;
  const origins = readOrigins(viewerId);
  const known = origins.get(peerId);
  if (known && known.updatedAt > origin.updatedAt) return known;
  origins.set(peerId, origin);
  const newest = [...origins].sort(([, a], [, b]) => b.updatedAt - a.updatedAt).slice(0, KEPT_PEERS);
  if (!writeStored(storageKey(viewerId), Object.fromEntries(newest))) return undefined;
  tellWindow(UPDATED, { viewerUserId: viewerId, targetUserId: peerId });
  return origin;
}

/** Calls back when this or another window has set an origin; the caller then reads it again. */
export function subscribeDirectMessageOrigin(viewerId: string, peerId: string, callback: () => void): () => void {
  const owned = disposables();
  owned.listen(window, 'storage', ({ key }) => {
    if (key === storageKey(viewerId)) callback();
  });
  owned.listen(window, UPDATED, ({ detail }) => {
    if (detail?.viewerUserId === viewerId && detail.targetUserId === peerId) callback();
  });
  return owned.dispose;
}

/** Stores the origin of the last message that carries one. */
export function rememberDirectMessageOriginFromMessages(
  viewerId: string,
  peerId: string,
  messages: readonly IMMessage[],
): DirectMessageOrigin | undefined {
  for (const { cloudCustomData } of messages.toReversed()) {
    // Few messages carry one: the others needn't be parsed.
    if (typeof cloudCustomData !== 'string' || !cloudCustomData.includes(CUSTOM_DATA_KEY)) continue;
    const carried = readRecord(readRecord(cloudCustomData)?.[CUSTOM_DATA_KEY]);
    const time = carried?.updatedAt;
    if (carried?.version !== 1 || typeof time !== 'number' || !Number.isFinite(time) || time <= 0) continue;
    return remember(viewerId, peerId, carried);
  }
}

export function appendDirectMessageOriginToCloudData(
  customData: string | undefined,
  origin: DirectMessageOrigin | undefined,
): string {
  if (!origin) return customData ?? '';
  return JSON.stringify({ ...readRecord(customData), [CUSTOM_DATA_KEY]: { version: 1, ...origin } });
}

export function formatDirectMessageOrigin(origin: DirectMessageOrigin | undefined): string {
  return origin ? `来自 ${[origin.guildName, origin.channelName].filter(Boolean).join(' · ')}` : '';
}

/** Opens the direct chat with a user; `origin` is the guild and channel that it was opened from. */
export function openDirectChat(peerId: string, viewerId: string, origin?: Partial<DirectMessageOrigin>): void {
  if (origin) remember(viewerId, peerId, { ...origin, updatedAt: Date.now() });
  if (desktop.chat) desktop.chat.openWithUser(peerId);
  else tellWindow('chat:open-with-user', peerId);
}
