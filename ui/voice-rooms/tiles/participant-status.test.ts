import { describe, expect, it } from 'vitest';
import { participantStatus } from './participant-status.ts';

describe("a participant's status", () => {
  it.each([
    [{ serverMute: true, isSpeaking: true }, '管理员禁麦', true, false],
    [{ audioAvailable: false }, '连接中', false, false],
    [{ audioAvailable: false, selfMute: true }, '已闭麦', true, false],
    [{ isSpeaking: true }, '正在说话', false, true],
    [{}, '已开麦', false, false],
  ])('of %j is %s', (flags, text, muted, speaking) => {
    expect(participantStatus({ id: '1', name: '', avatar: '', ...flags })).toEqual({ text, muted, speaking });
  });
});
