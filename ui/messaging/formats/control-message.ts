import { asText, readRecord } from '../../kit/record.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';

/**
 * Whether a message is meant for the program: voice and room events, the SDK's own signals ("group_create"), and group
 * tips. No view shows one as a message, so it is neither notified nor counted as unread.
 */
export function isControlMessage({ type, payload }: Pick<IMMessage, 'type' | 'payload'>): boolean {
  if (type === TYPES.MSG_GRP_TIP || type === TYPES.MSG_GRP_SYS_NOTICE) return true;
  if (type !== TYPES.MSG_CUSTOM) return false;
  const record = readRecord(payload?.data);
  if (!record) return payload?.data === 'group_create';
  const kind = asText(record.msg_type) || asText(readRecord(record.data)?.msg_type) || '';
  return Boolean(record.businessID) || /^(voice|room)\./.test(kind);
}
