import { get, post } from '../operation.ts';

export const postApiVoiceRecordCallback = post()('/api/voice/record/callback', { open: true });
export const postApiVoiceTrtcCallback = post<unknown, unknown>()('/api/voice/trtc/callback', { open: true });
export const getApiVoiceUserSig = get()('/api/voice/user-sig');
