// @vitest-environment happy-dom
import { QueryClientProvider, QueryObserver } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import type { Root } from 'react-dom/client';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type Router, RouterProvider } from '../kit/router.ts';
import { createStore } from '../kit/store.ts';
import { findButton, testRoot, typeInto } from '../kit/test-dom.ts';
import { officialGamesQuery } from '../service/first-screen.ts';
import { getApiUserInfoQueryKey } from '../service/operations/user.ts';
import { queryClient } from '../service/query-client.ts';
import { useRoomJoin } from '../service/room/use-room-join.tsx';
import { setUser } from '../service/session/current-user.ts';
import { VoiceContext } from '../voice/react/use-voice.ts';
import type { VoiceContextValue } from '../voice/voice.ts';
import { AddFriendModal } from './home/add-friend-modal.tsx';
import { useFriendEntries } from './home/use-friend-entries.ts';
import { LobbyRooms } from './lobby/lobby-rooms.tsx';
import { useEnterRoom } from './lobby/use-enter-room.ts';
import { UniversityApplicationDialog } from './university/university-application-dialog.tsx';
import { UniversityCommunity } from './university/university-community.tsx';
import { ChsiStep } from './university/verification-steps.tsx';

/**
 * vi.mock is hoisted above the imports, so the array that its factory writes to has to be hoisted
 * as well.
 */
const toasts = vi.hoisted((): string[] => []);
// Only the text is recorded. The first argument of the call is dropped.
vi.mock('../service/window/toast-store.ts', () => ({ toast: (_: string, text: string) => toasts.push(text) }));

const joinVoice = vi.fn<VoiceContextValue['joinVoice']>();
const push = vi.fn();
/**
 * The stub router reads this at each get() call, so a test can change it while a request is
 * pending to act as a user who has gone to another page.
 */
let pattern: string;
let root: Root;
/** The requests that wait for a response, oldest first. */
let pending: { path: string; respond: (response: Response) => void }[];

beforeEach(() => {
  vi.useFakeTimers();
  pattern = '/discover';
  pending = [];
  // No request settles by itself: it waits in `pending` until a test answers it, which lets a test
  // act between request and response.
  vi.stubGlobal('fetch', (input: Request | string) => {
    // The base address resolves relative strings. Only the path is kept, so no assertion here sees
    // a query string.
    const { pathname } = new URL(typeof input === 'string' ? input : input.url, location.href);
    return new Promise((respond) => pending.push({ path: pathname, respond }));
  });
  root = testRoot();
});
afterEach(() => {
  // The screen is unmounted before the cache is cleared, so no mounted component is still
  // observing the queries that are removed.
  act(() => root.unmount());
  queryClient.clear();
  // The array is emptied in place because the toast mock holds this same array.
  toasts.length = 0;
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // This also removes the joinVoice implementation that the first lobby test sets, which would
  // otherwise change `pattern` in later tests.
  vi.resetAllMocks();
});

/**
 * Advances the fake clock inside act(), so due timers, settled promises and the renders they cause
 * are done before the next assertion. Even 0 ms flushes work that is already due.
 */
const pass = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * Answered requests have left the list, so this shows just what is still waiting, in the order it
 * was sent.
 */
const paths = () => pending.map(({ path }) => path);

/**
 * Each call renders into the same root. Thus show(null) after a screen unmounts that screen but
 * keeps the query cache, which is how the tests close a form or leave a room list.
 */
async function show(screen: ReactNode) {
  const router = { push, get: () => ({ pattern }) } as unknown as Router;
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <RouterProvider value={router}>
          <VoiceContext value={createStore({ joinVoice } as unknown as VoiceContextValue)}>{screen}</VoiceContext>
        </RouterProvider>
      </QueryClientProvider>,
    ),
  );
  await pass();
}

async function respond(body: object = {}, status = 200) {
  // Answers the oldest request and takes it off the list. If nothing is waiting, this does
  // nothing, so a request that was never sent shows up in a later assertion, not here.
  pending.shift()?.respond(Response.json(body, { status }));
  await pass(10);
}

async function click(text: string) {
  const button = findButton(text);
  // Throwing makes the click an assertion too: a test that clicks a busy label proves that the
  // label is shown.
  if (!button) throw new Error(`No button "${text}"`);
  act(() => button.click());
  await pass();
}

async function type(placeholder: string, text: string) {
  // Matches the start of the placeholder, so a test can give a shortened text.
  const field = document.querySelector(`[placeholder^="${placeholder}"]`);
  typeInto(field, text);
  await pass();
}

/**
 * Renders nothing but one name, so the page's whole text can be compared with it.
 */
const LastFriend = () => useFriendEntries().entries.at(-1)?.name;

/**
 * Both buttons share one useRoomJoin, so a join of the second room competes with a pending join of
 * the first.
 */
function Room() {
  const [join] = useRoomJoin({ enter: useEnterRoom() });
  return ['r', 's'].map((id) => (
    <button type="button" key={id} onClick={() => join({ id, guild_id: 'g' })}>
      加入 {id}
    </button>
  ));
}

describe('the lobby', () => {
  test('joins once on a double click, and does not navigate once the user has left the page', async () => {
    await show(<Room />);
    await click('加入 r');
    await click('加入 r');
    // The user leaves while voice is being joined, after the seat was granted. The implementation
    // has to be in place before the response below triggers the call.
    joinVoice.mockImplementation(async () => {
      pattern = '/accelerator';
    });
    await respond();
    expect([paths(), joinVoice.mock.calls.length, push.mock.calls]).toEqual([[], 1, []]);
  });

  test('enters only the last of two rooms', async () => {
    await show(<Room />);
    await click('加入 r');
    await click('加入 s');
    // Each path must be the only one waiting at its turn: the join of s is sent once r has
    // answered, and r is left only after s has answered.
    for (const path of ['r/join', 's/join', 'r/leave']) {
      expect(paths()).toEqual([`/api/rooms/${path}`]);
      await respond();
    }
    // Room passes no name, so the third argument is supplied by the joining code.
    expect(joinVoice.mock.calls).toEqual([['g', 's', '开黑房']]);
  });

  test('gives back a seat that arrives after it was closed, without joining voice', async () => {
    await show(<Room />);
    await click('加入 r');
    // The seat is still being requested when its component unmounts. The late answer then has to
    // cause a leave request in place of a voice join.
    await show(null);
    await respond();
    expect([paths(), joinVoice.mock.calls]).toEqual([['/api/rooms/r/leave'], []]);
    await respond();
  });

  test.each([
    ['shows communities instead of few rooms', [{ id: 'g', name: '峡谷夜猫子' }], '峡谷夜猫子'],
    ['shows even a single room if there are no communities', [], '新手局'],
  ])('%s', async (_, communities, shown) => {
    // This `act` hides the imported one inside this test only. The helpers at the top of the
    // module still use React's.
    const act = { onJoin: async () => {}, onEnter() {} };
    await show(<LobbyRooms game={undefined} columns={4} communities={communities} {...act} />);
    await respond({ data: [{ id: 'r', room_name: '新手局' }] });
    expect(document.body.textContent).toContain(shown);
  });

  test('requests its games again until they have loaded', async () => {
    // Subscribing an observer runs the query as a mounted component would, without rendering
    // anything.
    const stop = new QueryObserver(queryClient, officialGamesQuery).subscribe(() => {});
    await pass();
    await respond({ code: 1 }, 400);
    // A second request must have been sent by the end of these ten seconds. Otherwise the next
    // respond() has nothing to answer and the cached data stays missing.
    await pass(10_000);
    await respond({ data: [{ id: 1 }] });
    // A further minute without a new request shows that the repetition ends after a success.
    await pass(60_000);
    stop();
    expect([queryClient.getQueryData(officialGamesQuery.queryKey), paths()]).toEqual([[{ id: 1 }], []]);
  });
});

// With 101 friends the notes take two requests after the friend list. The note on friend 101 comes
// in the second, so the name is right only if both answers are merged.
test('the friend panel shows the notes on more friends than one request may ask about', async () => {
  await show(<LastFriend />);
  await respond({ data: Array.from({ length: 101 }, (_, index) => ({ user_id: index + 1 })) });
  await respond({ data: [] });
  await respond({ data: [{ target_user_id: 101, note: '打野' }] });
  expect(document.body.textContent).toBe('打野');
});

describe('the university tab of a verified student', () => {
  beforeEach(async () => {
    // The user is set before the screen is shown, so that its first render already sees a verified
    // student of school 5.
    setUser({ id: 1, nickname: '夜航船', university_verified: true, university_id: 5 });
    await show(<UniversityCommunity />);
  });

  // A failure comes in two shapes: an HTTP error status, or status 200 with a nonzero code in the
  // body.
  test.each([
    [400, {}],
    [200, { code: 1 }],
  ])('does not present a directory that failed with %i as a missing or closed school', async (status, body) => {
    await respond(body, status);
    await type('搜索学校名称', '南湖');
    expect(document.body.textContent).toContain('高校列表加载失败');
    expect(document.body.textContent).not.toMatch(/没有找到你的学校|开通/);
  });

  test('sends one join at a time, and does not navigate once the user has left the page', async () => {
    // The id 5 matches the user's university_id, which makes this entry the user's own school.
    await respond({ data: { items: [{ id: 5, guild_id: 9 }] } });
    await click('进入我的学校 →');
    await click('进入我的学校 →');
    expect(paths()).toEqual(['/api/universities/5/join']);
    // The page changes while the join is pending, so its success arrives too late to navigate.
    pattern = '/accelerator';
    await respond();
    expect(push).not.toHaveBeenCalled();
  });
});

describe('a form', () => {
  async function sendFriendRequest() {
    await show(<AddFriendModal open onClose={() => {}} />);
    await type('请输入用户UID', '12');
    await respond({ data: { id: 12 } });
    await click('添加好友');
    // The button has been renamed by now, and clicking it is the second attempt, which must not
    // send anything.
    await click('发送中...');
  }
  async function sendStudentRecord() {
    await show(<ChsiStep initialSchool="南湖大学" onAnswered={async () => {}} />);
    await type('请输入在线验证码或报告编号', 'A1');
    await click('提交验证');
    await click('认证中...');
  }

  test.each([
    ['friend request', sendFriendRequest],
    ['student record', sendStudentRecord],
  ])('sends its %s once, and shows a failure as a toast only after it was closed', async (_, send) => {
    await send();
    await respond({ code: 1, message: '太频繁' });
    expect([paths(), document.body.textContent, toasts]).toEqual([[], expect.stringContaining('太频繁'), []]);
    await show(null);
    // Without the cached search result, the second send() meets a search request to answer, just
    // as the first did.
    queryClient.clear();
    await send();
    // Here the form closes before the answer, so the message has no field left to appear in and
    // must become a toast.
    await show(null);
    await respond({ code: 1, message: '太频繁' });
    expect(toasts).toEqual(['太频繁']);
  });

  test('reads the user again after a check without an answer, which may have passed', async () => {
    setUser({ id: 1, nickname: '夜航船' });
    await sendStudentRecord();
    // A 504 leaves open whether the check passed, so the cached user must be marked as outdated.
    await respond({}, 504);
    expect(queryClient.getQueryState(getApiUserInfoQueryKey())?.isInvalidated).toBe(true);
  });

  test('does not mark another UID as sent when the response comes late', async () => {
    await sendFriendRequest();
    await type('请输入用户UID', '13');
    // Answers go to the oldest request first: this one is for the friend request to 12, the next
    // for the search for 13. The card of 13 must then still offer its button.
    await respond();
    await respond({ data: { id: 13 } });
    expect(document.body.textContent).toMatch(/UID: 13添加好友/);
  });
});

describe('the application for a school', () => {
  // The event goes straight to the form, so a disabled button can't hold back the second
  // submission. It has to bubble, since React listens at the root.
  const submit = async () => {
    act(
      () =>
        void document.querySelector('form')?.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true })),
    );
    await pass();
  };
  async function apply(verified: boolean) {
    await show(
      <UniversityApplicationDialog
        initialSchoolName="南湖大学"
        realNameVerified={false}
        verified={verified}
        onClose={() => {}}
      />,
    );
    // The order matters: the province list has to be open before an option can be clicked. Each
    // click has its own act(), so the DOM is up to date for the next selector.
    for (const control of ['[aria-label=省份]', '[role=option]', '[type=radio]', '[type=checkbox]']) {
      act(() => document.querySelector<HTMLElement>(control)?.click());
    }
    await type('请输入你本人的联系方式', '138');
    await type('请说明你的申请优势', '理'.repeat(20));
    await submit();
  }

  test('is sent once when it is submitted twice', async () => {
    await apply(true);
    await submit();
    expect(paths()).toEqual(['/api/universities/applications']);
  });

  test.each([
    ['is sent after both checks', true, '', ['/api/universities/applications']],
    ['is not sent if the student record fails', false, '', []],
    ['is not sent if the verification is closed during the check', true, 'closed', []],
    ['is sent if it is submitted again during the check', true, 'submitted', ['/api/universities/applications']],
  ])('of an unverified user %s', async (_, verified, meanwhile, sent) => {
    await apply(false);
    await type('请输入真实姓名', '张三');
    await type('请输入身份证号', '11010119900101123x');
    // The first answer rejects the identity and must leave the dialog on step one. The second
    // accepts it and leads on to the student record.
    for (const consistent of [false, true]) {
      expect(document.body.textContent).toContain('第一步');
      await submit();
      await respond({ data: { consistent } });
    }
    await type('请输入报告中的学校全称', '南湖大学');
    await type('请输入在线验证码', 'A1');
    await submit();
    // Both 'closed' and 'submitted' close the verification while its check is pending. 'submitted'
    // then sends the form again, and the late answer must not add a second application.
    if (meanwhile) act(() => document.querySelector<HTMLElement>('[aria-label=关闭]')?.click());
    if (meanwhile === 'submitted') await submit();
    await respond({ data: { verified } });
    expect(paths()).toEqual(sent);
  });
});
