// The service's control messages for a voice channel, sent as custom messages to its group.
import { readRecord, type UnknownRecord } from '../../kit/record.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';

interface VoiceCustomMessage {
  msg_type: string;
  data: UnknownRecord;
}

/** These types mute and unmute microphones. Any member can send a custom message, so the sender must be checked. */
const SERVICE_ONLY = new Set(['voice.stage_state', 'voice.server_mute', 'voice.server_deaf']);

/** The types that were refused from a user, each of which is logged once. */
const refused = new Set<string>();

/**
 * Whether a message of a type that only the service may send does come from it: user accounts are numeric, and the
 * service's account is not.
 */
export function isFromService({ from }: Pick<IMMessage, 'from'>, msg_type: string): boolean {
  if (!/^\d*$/.test(from ?? '')) return true;
  if (!refused.has(msg_type)) console.warn('[IM] 已忽略用户发送的控制消息:', msg_type, from);
  refused.add(msg_type);
  return false;
}

/**
 * The type and data of a custom message, in any supported format; undefined without a type. A service-only type sent by
 * a user becomes "voice.refused", which has no effect and is never shown.
 */
export function parseVoiceCustomMessage({ type, from, payload }: IMMessage): VoiceCustomMessage | undefined {
  const outer = type === TYPES.MSG_CUSTOM ? readRecord(payload?.data) : undefined;
  if (!outer) return undefined;
  const inner = readRecord(outer.data);
  const msg_type = [outer.msg_type, inner?.msg_type].find((one) => typeof one === 'string' && one !== '') as
    | string
    | undefined;
  if (!msg_type) return undefined;
  if (SERVICE_ONLY.has(msg_type) && !isFromService({ from }, msg_type)) {
    return { msg_type: 'voice.refused', data: {} };
  }
  return { msg_type, data: inner ?? outer };
}
