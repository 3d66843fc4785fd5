// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest';
import { editForm, listedForms } from '../parts/game-forms.ts';
import { BUILT_IN_TERMS, termsOf } from './agreement/terms.ts';
import { applicationOf, FIRST_FORMS, submitCoachApplication, toggleGame, toggleService } from './application.ts';
import { submitRealNameCheck } from './real-name-check.ts';
import { probeVoiceIntroDuration, validateVoiceIntroFile } from './voice-intro/voice-intro-file.ts';

// Removes the stubbed globals and fake timers, so that no test runs with those of another.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('the application', () => {
  // A complete application: rank and description are all that the default form lacks.
  const lol = editForm(FIRST_FORMS, { rank: '钻石', description: '中单' });

  test('keeps its last game and service, and the form of a removed game', () => {
    // `toBe` asks for the same object, so removing the last game must return the state untouched.
    expect(toggleGame(lol, 'lol')).toBe(lol);
    expect(toggleService('技术教学', '技术教学')).toBe('技术教学');
    // Adds Apex, fills it in, then removes 英雄联盟. The edit lands on Apex because an added game
    // becomes the edited one.
    const withoutLol = toggleGame(editForm(toggleGame(lol, 'apex'), { rank: '大师', description: '报点' }), 'lol');
    expect(applicationOf(listedForms(withoutLol), {}).game).toBe('Apex英雄');
    // The re-added game comes last and still has its rank 钻石, while the top-level rank is that of
    // the first listed game.
    expect(applicationOf(listedForms(toggleGame(withoutLol, 'lol')), {})).toMatchObject({
      game: 'Apex英雄,英雄联盟',
      rank: '大师',
      game_profiles: [{ rank: '大师' }, { rank: '钻石' }],
    });
  });

  // The first row lacks both price and rank and expects the message on the price, which pins the
  // order of the checks in `profileOf`.
  test.each([
    [{ priceText: ' ', rank: '' }, '英雄联盟：时薪应在0.01至10000元之间'],
    [{ description: ' ' }, '请补充英雄联盟的段位与介绍'],
    [{ service_type: '' }, '请选择英雄联盟的服务方向'],
  ])('is rejected with %o', (change, text) => {
    expect(() => applicationOf(listedForms(editForm(lol, change)), {})).toThrow(text);
  });

  // The number is the profile's status, looked up after the request has failed: 2 lets the failure
  // through, 0 turns it into success.
  test.each([
    ['still rejected', 2, '请重试'],
    ['under review', 0, undefined],
  ])('without an answer counts only if the applicant is under review: %s', async (_, status, failure) => {
    vi.stubGlobal('fetch', async ({ method }: Request) =>
      method === 'GET'
        ? Response.json({ code: 0, data: { status } })
        : Response.json({ message: '请重试' }, { status: 504 }),
    );
    // A successful submission resolves to undefined, so `outcome` is either that or the error
    // message.
    const outcome = await submitCoachApplication(listedForms(lol), {}).catch(({ message }) => message);
    expect(outcome).toBe(failure);
  });
});

describe('the real-name check', () => {
  const NUMBER = '11010119900307123x';

  // Status 0 makes the stub throw instead of answering. The expected texts are only parts of the
  // messages. The server's own message is shown for 429 but not for 503.
  test.each([
    [200, { code: 0, data: { consistent: false, result: 2 } }, '未查询到匹配的身份信息'],
    [200, { code: 0, data: null }, '实名认证未通过'],
    [500, { code: 10002 }, '登录已失效'],
    [429, { message: '明天再试' }, '明天再试'],
    [200, { code: 10004 }, '认证请求过于频繁'],
    [503, { message: 'upstream' }, '实名认证服务暂时不可用'],
    [422, {}, '实名认证未通过'],
    [502, '<html>', '实名认证未完成'],
    [0, undefined, '网络连接失败'],
  ])('explains the response %i %j', async (status, body, text) => {
    vi.stubGlobal('fetch', async () => {
      // This is how fetch fails without a response; `failureText` recognises it by an error name
      // other than "Error".
      if (!status) throw new TypeError('Failed to fetch');
      // A string is sent unencoded, to imitate an error page that isn't JSON.
      return typeof body === 'string' ? new Response(body, { status }) : Response.json(body, { status });
    });
    await expect(submitRealNameCheck('陆远', NUMBER)).rejects.toThrow(text);
  });

  test('sends only a name with 18 characters, in upper case', async () => {
    const sent: unknown[] = [];
    vi.stubGlobal('fetch', async (request: Request) => {
      sent.push(await request.json());
      return Response.json({ code: 0, data: { consistent: true } });
    });
    await expect(submitRealNameCheck(' ', NUMBER)).rejects.toThrow('请填写真实姓名');
    await expect(submitRealNameCheck('陆远', NUMBER.slice(0, 15))).rejects.toThrow('请填写真实姓名');
    await submitRealNameCheck(' 陆远 ', NUMBER);
    // The single entry also shows that the two refused calls sent nothing.
    expect(sent).toEqual([{ name: '陆远', idcard: '11010119900307123X' }]);
  });
});

describe('a voice introduction', () => {
  const file = (name: string, type: string, size = 1) => new File([new Uint8Array(size)], name, { type });

  // The first row has exactly the largest permitted size and no declared type, so its extension
  // must suffice. The second shows that only the last extension counts, in either case, and that
  // codec parameters are ignored.
  test.each([
    ['a.wav', '', 10 * 2 ** 20, 'audio/wav'],
    ['a.b.M4A', 'audio/x-m4a; codecs=aac', 1, 'audio/mp4'],
    ['a.webm', 'video/webm', 1, 'audio/webm'],
  ])('accepts %s declared as "%s"', (name, type, size, stored) => {
    expect(validateVoiceIntroFile(file(name, type, size)).type).toBe(stored);
  });

  // The second row is one byte too large. The name 'constructor' is also an inherited property of
  // plain objects, so it must not pass as a known extension.
  test.each([
    ['a.mp3', 'audio/mpeg', 0, '音频文件为空'],
    ['a.mp3', 'audio/mpeg', 10 * 2 ** 20 + 1, '不能超过10MB'],
    ['a.mp3', 'audio/ogg', 1, '请选择MP3'],
    ['constructor', 'audio/mpeg', 1, '请选择MP3'],
  ])('refuses %s declared as "%s" with %i bytes', (name, type, size, text) => {
    expect(() => validateVoiceIntroFile(file(name, type, size))).toThrow(text);
  });

  // Durations are rounded up to whole seconds, so 59.2 gives 60, the longest allowed.
  test.each([
    [59.2, 60],
    [60, 60],
    [60.01, '语音介绍不能超过60秒，请剪辑后重新上传'],
    [Number.NaN, '无法读取音频时长，请使用其他音频文件重试'],
  ])('whose duration of %d seconds is known only after seeking gives %s', async (seconds, outcome) => {
    vi.useFakeTimers();
    // Imitates a recording whose duration reads as infinite until a seek moves `currentTime` past
    // 0.
    const audio = Object.defineProperty(new Audio(), 'duration', {
      get: (): number => (audio.currentTime > 0 ? seconds : Number.POSITIVE_INFINITY),
    });
    // Makes `new Audio()` in the probe return the element above, so that the test can call its
    // handlers.
    vi.stubGlobal('Audio', new Proxy(Audio, { construct: () => audio }));
    const probe = probeVoiceIntroDuration(file('a.webm', 'audio/webm')).catch((error) => error.message);
    audio.onloadedmetadata?.(new Event('loadedmetadata'));
    audio.ondurationchange?.(new Event('durationchange'));
    await vi.advanceTimersByTimeAsync(15_000);
    expect(await probe).toBe(outcome);
  });
});

describe('the user agreement', () => {
  test('drops malformed configured sections, and falls back to the built-in ones', () => {
    // Blank content, content that isn't text, and a list in place of a record.
    const malformed = [{ title: '空', content: ' ' }, { title: '数', content: 1 }, ['列']];
    const sound = { title: '总则', content: '条款' };
    expect(termsOf({ terms: { effective_date: '2026-01-01', sections: [...malformed, sound] } })).toEqual({
      title: '用户协议',
      edition: '生效日期 2026-01-01',
      sections: [sound],
    });
    // The configured version is dropped along with the sections, since terms without a valid
    // section are replaced as a whole.
    expect(termsOf({ terms: { version: '2', sections: malformed } })).toBe(BUILT_IN_TERMS);
    expect(termsOf(undefined)).toBe(BUILT_IN_TERMS);
  });
});
