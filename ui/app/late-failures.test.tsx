// @vitest-environment happy-dom
// The dialogs, of all features, that show a failed request themselves.
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode, useEffect } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { CdkRedeemModal } from '../accelerator/cdk/cdk-redeem-modal.tsx';
import { CommunityCoverCropDialog } from '../community/home/cover/cover-crop-dialog.tsx';
import { toSidebarChannel } from '../guilds/channel-tree.ts';
import { MenuDialogs } from '../guilds/menus/menu-dialogs.tsx';
import { useSidebarDialogs } from '../guilds/menus/use-sidebar-dialogs.ts';
import { ChannelPassword } from '../guilds/server-settings/overrides/channel-password.tsx';
import { useStable } from '../kit/hooks/use-stable.ts';
import { PaneShown } from '../kit/layers/opening.tsx';
import { type Router, RouterProvider } from '../kit/router.ts';
import { createStore } from '../kit/store.ts';
import { findButton, testRoot, typeInto } from '../kit/test-dom.ts';
import { FriendProfileModal } from '../messaging/people/friend-profile-modal.tsx';
import { ReportReasonModal } from '../messaging/people/report-reason-modal.tsx';
import { queryClient } from '../service/query-client.ts';
import { signInAs } from '../service/session/test-sign-in.ts';
import { RoomLock } from '../voice-rooms/room/room-lock.tsx';
import { CreateRoomDialog } from '../voice-rooms/room-form/create-room-dialog.tsx';
import { EditRoomDialog } from '../voice-rooms/room-form/edit-room-dialog.tsx';
import { CreateTeamDialog } from '../voice-rooms/teams/create-team-dialog.tsx';
import { ScheduledTeamBoard } from '../voice-rooms/teams/scheduled-team-board.tsx';

/**
 * Vitest moves `vi.mock` above the other statements, so the array its factory uses has to be
 * hoisted as well.
 */
const toasts = vi.hoisted((): string[] => []);
// Replaces the whole module: `toast` drops the tone and records just the text.
vi.mock('../service/window/toast-store.ts', () => ({ toast: (_: string, text: string) => toasts.push(text) }));
// The query client and the array are shared by the cases. The array is emptied in place because
// the mocked `toast` holds on to this very one.
afterEach(() => {
  queryClient.clear();
  toasts.length = 0;
  vi.unstubAllGlobals();
});

/**
 * A missing button is passed over silently here; the case then fails later, when the expected
 * toast does not come.
 */
const press = (text: string) => act(async () => findButton(text)?.click());
const type = (field: string, text: string) => typeInto(document.querySelector(`[placeholder="${field}"]`), text);
/**
 * Enters 1111, one digit in each of the four fields, and confirms. Both channel cases and the room
 * case use it.
 */
async function typePassword() {
  for (const place of [1, 2, 3, 4]) typeInto(document.querySelector(`[aria-label="第 ${place} 位"]`), '1');
  await press('确认');
}
const ignore = () => {};
const router = createStore({ values: {} }) as unknown as Router;

/**
 * Lets an `open` prop drive the dialog that the sidebar menu otherwise opens through
 * `useSidebarDialogs`, so this case can be opened and closed like the others.
 */
function ChannelLock({ open }: { open: boolean }) {
  const dialogs = useSidebarDialogs();
  const channel = toSidebarChannel({ id: '5', name: '作战室', type: 1 });
  // The effect below depends on `change`; a function made anew on each render would run it, and
  // open the dialog again, after each one.
  const change = useStable((next: boolean) =>
    next ? dialogs.open({ kind: 'lock-channel', channel }) : dialogs.close(),
  );
  useEffect(() => change(open), [open, change]);
  const host = {
    onRefresh: ignore,
    onChannelDeleted: ignore,
    onLeaveGuild: ignore,
    findChannel: ignore as () => undefined,
  };
  return <MenuDialogs dialogs={dialogs} guildId="1" isOwner currentUserId="1" {...host} />;
}

// Keeps the real module except for the composing step, which hands the file back as it came, so
// the case can go on to the upload.
vi.mock('../community/home/cover/cover-image.ts', async (original) => ({
  ...(await original<object>()),
  composeContainedCommunityCover: async (file: File) => file,
}));
/**
 * Goes through the stubbed `fetch`, which reads `method` and `url` from a `Request`. The error has
 * no message, so the toast's text has to come from elsewhere than this error.
 */
const upload = async () => {
  const { ok } = await fetch(new Request('https://storage.test', { method: 'PUT' }));
  if (!ok) throw new Error();
};

/**
 * `show` is rendered first with true and later with false, which stands for closing; `send` does
 * what a user would do to start the request.
 */
type Case = [name: string, show: (open: boolean) => ReactNode, send: () => Promise<unknown>];

// Closing takes three forms here: some dialogs stay mounted and get `open` as false, others are
// unmounted by `open &&`, and in the tab case the dialog's own `open` stays true while `PaneShown`
// turns false.
test.each<Case>([
  ['locking a channel from its menu', (open) => <ChannelLock open={open} />, typePassword],
  [
    'locking a channel in its settings',
    (open) => open && <ChannelPassword path={{ id: '1', cid: '5' }} hasPassword={false} onSaved={ignore} />,
    async () => {
      // The switch comes first: the password is typed only after it has been turned.
      await act(() => document.querySelector<HTMLElement>('[role=switch]')?.click());
      await typePassword();
    },
  ],
  [
    'locking a room',
    (open) => open && <RoomLock roomId="room_1" isOwner isPrivate={false} password="" />,
    async () => {
      await act(() => document.querySelector<HTMLElement>('[aria-label=上锁]')?.click());
      await typePassword();
    },
  ],
  [
    'editing a room',
    (open) => (
      <EditRoomDialog
        {...{ open, roomId: 'room_1', roomName: '开黑', description: '', maxPlayers: 5, currentPlayers: 1, tags: [] }}
        {...{ onClose: ignore, onSaved: ignore }}
      />
    ),
    () => press('保存修改'),
  ],
  [
    'creating a room',
    (open) => (
      <CreateRoomDialog open={open} onClose={ignore} gameId={1} gameOptions={[{ id: 1, name: '瓦', guild_id: '1' }]} />
    ),
    async () => {
      type('请输入房间名称', '开黑');
      await press('发布房间');
    },
  ],
  [
    'creating a room in a tab',
    (shown) => (
      <PaneShown value={shown}>
        <CreateRoomDialog open onClose={ignore} gameId={1} gameOptions={[{ id: 1, name: '瓦', guild_id: '1' }]} />
      </PaneShown>
    ),
    async () => {
      type('请输入房间名称', '开黑');
      await press('发布房间');
    },
  ],
  [
    'scheduling a team',
    (open) => open && <CreateTeamDialog guildId="1" gameNames={['瓦']} onClose={ignore} onCreated={ignore} />,
    async () => {
      type('例如：晚课后轻松开黑，新手也欢迎', '开黑');
      await press('发布预约');
    },
  ],
  [
    'signing up for a team',
    (open) =>
      open && (
        <ScheduledTeamBoard
          {...{ guildId: '1', games: [], createOpen: false, onJoinRoom: async () => false }}
          {...{ onCreate: ignore, onCloseCreate: ignore, onCreated: ignore }}
        />
      ),
    () => press('报名约局'),
  ],
  [
    'reporting a user',
    (open) =>
      open && <ReportReasonModal open onClose={ignore} target={{ type: 'user', id: '5' }} context={{ source: '' }} />,
    async () => {
      await act(() => document.querySelector<HTMLElement>('[role=dialog] label')?.click());
      await press('举报');
    },
  ],
  [
    'saving a private note',
    (open) => (
      <FriendProfileModal
        open={open}
        onClose={ignore}
        friend={open ? { id: '5', name: '阿飞', avatar: '' } : null}
        isFriend
      />
    ),
    async () => {
      // The note is edited in place, so this click has to come before typing into its field.
      await press('点击添加备注');
      type('输入备注', '打野');
      await press('确定');
    },
  ],
  [
    'redeeming a code',
    (open) => <CdkRedeemModal open={open} onClose={ignore} />,
    async () => {
      type('请输入兑换码', 'ABC');
      await press('确认兑换');
    },
  ],
  [
    'uploading a cover',
    (open) => open && <CommunityCoverCropDialog file={new File([], 'cover.png')} onConfirm={upload} onClose={ignore} />,
    async () => {
      // The file is empty and gives no real picture. Its size is therefore defined by hand, and
      // before `load` is dispatched, so that a handler reading it finds 1800 by 445.
      const picture = document.querySelector('[role=dialog] img');
      Object.defineProperties(picture, { naturalWidth: { value: 1800 }, naturalHeight: { value: 445 } });
      act(() => void picture?.dispatchEvent(new Event('load')));
      await press('完整展示');
      await press('确定并上传');
    },
  ],
])('%s: a failure after the dialog has closed is shown as a toast', async (_, show, send) => {
  signInAs(1);
  vi.spyOn(console, 'error').mockImplementation(ignore);
  // The promise executor runs at once, so `refuse` already holds the resolver when it is called
  // below; `ignore` is only its starting value.
  let refuse = ignore;
  const refusal = new Promise<void>((resolve) => {
    refuse = resolve;
  });
  // Starts 3,600,000 ms, or one hour, from now, with no members and five places, so there is a
  // team to sign up for.
  const team = { id: 1, members: [], capacity: 5, starts_at: new Date(Date.now() + 3_600_000).toISOString() };
  // The team list is answered at once. Other GET requests stay pending for good, so they cannot
  // fail and add toasts of their own. Requests with another method wait for `refuse()` and then
  // get a 403.
  vi.stubGlobal('fetch', async ({ method, url }: Request) => {
    if (method === 'GET' && url.includes('/scheduled-teams')) return Response.json({ code: 0, data: [team] });
    await (method === 'GET' ? new Promise(ignore) : refusal);
    return Response.json({ code: 1, message: '稍后再试' }, { status: 403 });
  });
  const root = testRoot();
  const render = (open: boolean) =>
    act(async () =>
      root.render(
        <QueryClientProvider client={queryClient}>
          <RouterProvider value={router}>{show(open)}</RouterProvider>
        </QueryClientProvider>,
      ),
    );
  await render(true);
  // Parts of a dialog may be loaded by dynamic import; they have to be there before `send` looks
  // for fields and buttons.
  await act(() => vi.dynamicImportSettled());
  // One more turn of the timer queue lets the answered team list reach the screen.
  await act(() => new Promise((resolve) => setTimeout(resolve)));
  await send();
  // Closes the dialog while its request is still held back; the order of this and `refuse()` is
  // the point of the test.
  await render(false);
  // Nothing has failed yet, so a toast at this stage would come from something other than the
  // refusal.
  expect(toasts).toEqual([]);
  refuse();
  // Accepts the service's own 稍后再试 or a fallback text that asks to try again, as a single toast.
  await vi.waitFor(() => expect(toasts).toEqual([expect.stringMatching(/稍后|请重试/)]));
});
