import { readRecord } from '../../kit/record.ts';

/** Team-up rooms ("room_...") and order rooms ("room_order_..."), which have no guild channel behind them. */
export const isRoomChannel = (channelId: string | null | undefined): boolean => channelId?.startsWith('room_') ?? false;

/** 32-bit FNV-1a over the text's UTF-16 code units, so that every client computes the same room number. */
export function hashToRoomId(text: string): number {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return hash >>> 0;
}

export const channelToRoomId = (guildId: string, channelId: string): number => hashToRoomId(`${guildId}:${channelId}`);

export const computeTRTCRoomId = (guildId: string, channelId: string): number =>
  isRoomChannel(channelId) ? hashToRoomId(channelId) : channelToRoomId(guildId, channelId);

/** Custom commands broadcast to the room; each carries the sender's `userId`. */
export const TRTC_CUSTOM_CMD_SHARE_STOPPED = 1;
/** With `playing`: the sender's background music went on or off. */
export const TRTC_CUSTOM_CMD_BGM_STATE = 2;
/** Asks members who play music to announce their state. */
export const TRTC_CUSTOM_CMD_BGM_STATE_REQUEST = 3;

/** A voice channel, or a room. */
export interface VoicePlace {
  readonly guildId: string;
  /** For a room, the room's id. */
  readonly channelId: string;
}

export const samePlace = (a: VoicePlace | undefined, b: VoicePlace | undefined): boolean =>
  a?.guildId === b?.guildId && a?.channelId === b?.channelId;

/** The user's voice target; survives a reload, but not closing the window. */
export interface PersistedVoice extends VoicePlace {
  readonly channelName: string;
  /** In kbps. */
  readonly audioQuality: number;
}

export const DEFAULT_AUDIO_QUALITY = 64;
const KEY = 'zovo_voice_reconnect';

export function persistVoice(target: PersistedVoice | null, storage: Storage = sessionStorage): void {
  if (target) storage.setItem(KEY, JSON.stringify(target));
  else storage.removeItem(KEY);
}

export function getPersisted(storage: Storage = sessionStorage): PersistedVoice | null {
  const { guildId, channelId, channelName, audioQuality } = readRecord(storage.getItem(KEY)) ?? {};
  if (typeof guildId !== 'string' || typeof channelId !== 'string') return null;
  return {
    guildId,
    channelId,
    channelName: typeof channelName === 'string' ? channelName : '',
    audioQuality: typeof audioQuality === 'number' ? audioQuality : DEFAULT_AUDIO_QUALITY,
  };
}
