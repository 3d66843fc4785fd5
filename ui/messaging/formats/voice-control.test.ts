import { describe, expect, test, vi } from 'vitest';
import { type IMMessage, TYPES } from '../session/sdk.ts';
import { parseVoiceCustomMessage } from './voice-control.ts';

const sent = (data: unknown, from = 'administrator') =>
  parseVoiceCustomMessage({ type: TYPES.MSG_CUSTOM, from, payload: { data } } as IMMessage);

describe('voice control messages', () => {
  test.each([
    { msg_type: 'voice.server_mute', data: { user_id: 7 } },
    { msg_type: 'voice.server_mute', data: '{"user_id":7}' },
    { msg_type: 'voice.server_mute', user_id: 7 },
    { data: { msg_type: 'voice.server_mute', user_id: 7 } },
  ])('parses the format %j', (form) => {
    for (const data of [form, JSON.stringify(form)]) {
      expect(sent(data)).toMatchObject({ msg_type: 'voice.server_mute', data: { user_id: 7 } });
    }
  });

  test('a member cannot unmute another member, and the first attempt of each type is logged', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const types = ['voice.stage_state', 'voice.server_mute', 'voice.server_deaf'];
    for (const msg_type of [...types, ...types]) {
      expect(sent({ msg_type, user_id: 7 }, '8')).toEqual({ msg_type: 'voice.refused', data: {} });
    }
    expect(sent({ msg_type: 'voice.wave' }, '8')?.msg_type).toBe('voice.wave');
    expect(warn.mock.calls).toEqual(types.map((type) => [expect.any(String), type, '8']));
    expect(sent('{')).toBeUndefined();
  });
});
