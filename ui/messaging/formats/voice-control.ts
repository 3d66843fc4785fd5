// What the service tells a voice channel by custom messages to its group.
import { readRecord, type UnknownRecord } from '../../kit/record.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';

export interface VoiceCustomMessage {
  msg_type: string;
  data: UnknownRecord;
}

/** These open and close microphones. Any member can send a custom message, but only the service may do that. */
const SERVICE_ONLY = new Set(['voice.stage_state', 'voice.server_mute', 'voice.server_deaf']);

/** Users have numbers for accounts; the service has a name. */
export const isFromService = ({ from }: Pick<IMMessage, 'from'>): boolean => !/^\d*$/.test(from ?? '');

/**
 * The type and data of a custom message, in any of the forms in use; nothing for one without a type. What only the
 * service may say comes as "voice.refused" from a user, a type that has no effect and is never shown.
 */
export function parseVoiceCustomMessage({ type, from, payload }: IMMessage): VoiceCustomMessage | undefined {
  const outer = type === TYPES.MSG_CUSTOM ? readRecord(payload?.data) : undefined;
  if (!outer) return undefined;
  const inner = readRecord(outer.data);
  const msg_type = [outer.msg_type, inner?.msg_type].find((one) => typeof one === 'string' && one !== '') as
    | string
    | undefined;
  if (!msg_type) return undefined;
  if (SERVICE_ONLY.has(msg_type) && !isFromService({ from })) {
    console.warn('[IM] 已忽略用户发送的语音控制消息:', msg_type, from);
    return { msg_type: 'voice.refused', data: {} };
  }
  return { msg_type, data: inner ?? outer };
}
