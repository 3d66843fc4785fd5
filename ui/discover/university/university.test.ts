// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { Route } from '../../kit/router.ts';
import { PROVINCE_CITIES } from './province-cities.ts';
import { findUserUniversity, findVerifiedUniversityName, verificationStateOf } from './standing.ts';
import { directorySection, readUniversity, sortUniversities } from './university.ts';
import { type ApplicationForm, readApplication, submitUniversityApplication } from './university-application.ts';
import { fetchAllUniversities, joinUniversityCommunity } from './university-requests.ts';

/**
 * `vi.mock` is moved above the imports, so the array its factory uses has to be hoisted too.
 */
const toasts = vi.hoisted((): string[] => []);
vi.mock('../../service/window/toast-store.ts', () => ({ toast: (_: string, text: string) => toasts.push(text) }));
// Empties the array in place, because the mocked `toast` keeps pushing to this same one.
afterEach(() => {
  toasts.length = 0;
  vi.unstubAllGlobals();
});

/**
 * Replaces `fetch` for one test. A string is sent as it is, to imitate a body that isn't JSON, and
 * an object is sent as JSON.
 */
const answerWith = (status: number, body: object | string) =>
  vi.stubGlobal('fetch', async () =>
    typeof body === 'string' ? new Response(body, { status }) : Response.json(body, { status }),
  );

describe('the university directory', () => {
  // The blank `guildId` of 1 counts as missing, so that university is closed. The number 0 becomes
  // the text '0', which is a valid id, so 2 is open. Each entry uses a different name for the
  // field.
  const directory = sortUniversities(
    [
      { id: 1, name: 'MIT 分校', online: 50, guildId: ' ' },
      { id: 2, name: ' ', online: 1, guild_id: 0, description: '测试测试' },
      { id: 3, name: '南湖大学', online: 9, serverId: ' 77 ', description: '测试' },
    ].map(readUniversity),
  );
  const listed = (search: string) => directorySection(directory, search, false).items.map(({ id }) => id);

  // The order is 3, 2, 1: the closed university comes last although it has the most users online.
  test('fills in missing fields, and puts open universities first', () => {
    expect(directory).toMatchObject([
      { guildId: '77', description: '测试' },
      { guildId: '0', name: '该高校', description: '该高校专属开黑阵地，期待第一位校友回家。' },
      { guildId: undefined, logo: '/images/university/default-logo.webp' },
    ]);
  });

  // A search of blanks counts as none and gives the open universities. ' mit ' is trimmed and
  // matched regardless of case, and finds the closed one.
  test('lists closed universities only for a search', () => {
    expect([listed('  '), listed(' mit '), listed('北')]).toEqual([['3', '2'], ['1'], []]);
  });

  // The id wins when it and the name point to different universities. An unknown id falls back to
  // the name, and two empty values find nothing.
  test('finds the user’s university by id, then by name', () => {
    const find = (id: string, name: string) => findUserUniversity(directory, id, name)?.id;
    expect([find('1', '南湖大学'), find('8', '南湖大学'), find('', '')]).toEqual(['1', '3', undefined]);
  });

  // At 100 per page, 950 entries need 10 pages. Without a total, the single entry of page 1 ends
  // the load.
  test.each([
    [950, [[1], [2, 3, 4, 5], [6, 7, 8, 9], [10]]],
    [undefined, [[1]]],
  ])('loads a total of %s in the batches %j', async (total, expected) => {
    const batches: number[][] = [];
    // Counts the unanswered calls. A call made while there are none opens a new batch, so the
    // batches show which pages were requested together.
    let running = 0;
    const items = await fetchAllUniversities(async (page) => {
      if (running++ === 0) batches.push([]);
      batches.at(-1)?.push(page);
      // Higher pages answer sooner: page 2 waits 8 ms and page 5 only 5 ms. The items are in order
      // only if the loader sorts them by page and not by arrival.
      await new Promise((resolve) => setTimeout(resolve, 10 - page));
      running -= 1;
      return { items: [{ page }], total };
    });
    expect(batches).toEqual(expected);
    expect(items.map(({ page }) => page)).toEqual(expected.flat());
  });
});

describe('the user’s verification status', () => {
  // The rows fix the precedence: the verified flag beats a pending status, and a status under
  // review beats a passed real-name check. After a rejection, that check still counts. The status
  // is read regardless of case and outer blanks.
  test.each([
    [undefined, 'unverified'],
    [{ university_verified: true, university_verification_status: 'pending' }, 'verified'],
    [{ university_verification_status: 'APPROVED ' }, 'verified'],
    [{ university_verification_status: 'reviewing', real_name_verified: true }, 'pending'],
    [{ university_verification_status: 'rejected', real_name_verified: true }, 'real-name-complete'],
  ])('of %j is %s', (user, state) => {
    expect(verificationStateOf(user)).toBe(state);
  });

  // Keys match in spite of capitals and dashes, and the more specific source wins:
  // `University-Name` over `school`, `college` over `student`, `student_card` over `profile` and
  // `educations`. The last row shows that the search has a depth limit, as a school five records
  // down isn't found.
  test.each([
    [{ school: '乙', 'University-Name': ' 甲 ' }, '甲'],
    [{ student: { school_name: '乙' }, college: { code: 'x', full_name: '甲' } }, '甲'],
    [{ profile: { school: '乙' }, educations: [{ school: '丙' }], student_card: { school: '甲' } }, '甲'],
    [{ student: { student: { student: { student: { student: { school: '乙' } } } } } }, ''],
  ])('finds the university of %j', (user, name) => {
    expect(findVerifiedUniversityName(user)).toBe(name);
  });
});

describe('joining a university', () => {
  const visitor = { membership_scope: 'verified_guest', membership_label: '访客' };
  // The guild id 5 from the answer replaces the directory's 7, which is used when the answer has
  // none. A visitor's address carries the escaped name, so the `&` can't split the query. A page
  // of HTML with status 200 opens the guild without a notice, while a code of 9 refuses in spite
  // of that status.
  test.each([
    [200, { data: { server_id: 5, membership_label: '同学' } }, ['/channels/5'], ['已以同学身份进入A&B']],
    [200, { data: visitor }, ['/channels/7?university_visitor=1&university_name=A%26B'], ['外校访客身份进入']],
    [200, '<html>', ['/channels/7'], []],
    [200, { code: 9, message: '已被封禁' }, [], ['已被封禁']],
    [502, '<html>', [], ['高校社区加入失败 (502)']],
  ])('with the response %i %j', async (status, body, addresses, notices) => {
    answerWith(status, body);
    const push = vi.fn();
    // The pattern has to be '/discover', as the guild isn't opened from any other page.
    const router = { push, get: () => ({ pattern: '/discover' }) as Route };
    await joinUniversityCommunity(readUniversity({ id: 1, name: 'A&B', guild_id: 7 }), router);
    expect([push.mock.calls.flat(), toasts]).toEqual([addresses, notices]);
  });

  test('opens only the last of two universities', async () => {
    answerWith(200, {});
    const push = vi.fn();
    const router = { push, get: () => ({ pattern: '/discover' }) as Route };
    const join = (id: number) => joinUniversityCommunity(readUniversity({ id, guild_id: id }), router);
    // Both calls take their turn before either answer arrives, so the first is stale by the time
    // it could navigate.
    await Promise.all([join(1), join(2)]);
    expect(push.mock.calls).toEqual([['/channels/2']]);
  });
});

describe('the application for a school', () => {
  // This is also the expected result, which has no `accepted`. The reason has exactly the 20
  // characters required, and the student type 0 must not be taken for a missing one.
  const application = {
    school_name: '南湖大学',
    province: '湖北省',
    city: '武汉市',
    contact: '138',
    student_type: 0,
    reason: '理'.repeat(20),
  };

  // The reason is counted after trimming, so 19 characters between blanks are too few. Rows with
  // several faults show the order of the checks: the text fields, then the student type, then the
  // consent.
  test.each<[Partial<ApplicationForm>, unknown]>([
    [{ contact: ' 138 ' }, application],
    [{ reason: ` ${'理'.repeat(19)} `, accepted: false }, '请完整填写申请信息，申请理由不少于 20 字'],
    [{ city: '' }, '请完整填写申请信息，申请理由不少于 20 字'],
    [{ student_type: undefined, accepted: false }, '请选择在校身份'],
    [{ accepted: false }, '请先阅读并同意高校社区创建管理规范'],
  ])('reads a form with %j', (changed, expected) => {
    expect(readApplication({ ...application, accepted: true, ...changed })).toEqual(expected);
  });

  // A missing real-name check is an outcome of its own and shows no toast, unlike the failures. An
  // empty body gets the fallback message.
  test.each([
    [403, { code: 134001 }, 'real-name-required', []],
    [200, { code: 7, message: '已经申请过' }, 'failed', ['已经申请过']],
    [500, '', 'failed', ['建校申请提交失败，请稍后再试']],
  ])('treats the response %i %j as %s', async (status, body, outcome, notices) => {
    answerWith(status, body);
    expect([await submitUniversityApplication(application), toasts]).toEqual([outcome, notices]);
  });

  // The totals reveal an entry that was lost or doubled when the table was edited.
  test('offers 393 cities in 34 provinces', () => {
    const lists = Object.values(PROVINCE_CITIES);
    expect([lists.length, lists.flat().length]).toEqual([34, 393]);
  });
});
