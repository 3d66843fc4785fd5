/*
 * Declares two callback operations and the one that fetches a user signature for voice.
 */
import { get, post } from '../operation.ts';

export const postApiVoiceRecordCallback = post()('/api/voice/record/callback', { open: true });
export const postApiVoiceTrtcCallback = post<unknown, unknown>()('/api/voice/trtc/callback', { open: true });
export const getApiVoiceUserSig = get<{
  /**
   * Numeric fields may arrive as strings, so convert them before doing arithmetic.
   */
  sdk_app_id?: number | string;
  user_id?: number | string;
  user_sig?: string;
  expire_seconds?: number | string;
}>()('/api/voice/user-sig');
