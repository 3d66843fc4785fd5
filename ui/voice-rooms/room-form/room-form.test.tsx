// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { Activity, act } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { CreateRoomDialog } from './create-room-dialog.tsx';
import { EditRoomDialog, type EditRoomDialogProps } from './edit-room-dialog.tsx';
import { playerBounds, roomGames } from './room-games.ts';
import { buildRoomTitle } from './room-title.ts';

describe('the room form', () => {
  // The rows cover blank tags, a squad word that exists for 4 players but not for 5, duplicates
  // that differ only in spaces, two maps, ranked tags that win over a map, and the fallbacks
  // without map or perspective.
  test.each([
    [[' ', ''], 4, ''],
    [['艾伦格', 'TPP（第三人称）'], 4, '艾伦格 TPP 四排上车'],
    [['艾伦格', 'TPP（第三人称）'], 5, '艾伦格 TPP上车'],
    [['艾伦格', ' 艾伦格', '经典模式'], 4, '艾伦格四排上车'],
    [['艾伦格', '米拉玛'], 2, '地图轮换双排开黑'],
    [['排位', 'FPP（第一人称）'], 4, 'FPP 排位冲分来队友'],
    [['萨诺', '排位模式'], 4, '萨诺 排位冲分来队友'],
    [['FPP（第一人称）'], 5, 'FPP开黑'],
    [['休闲', '经典模式'], 4, '绝地求生 经典开黑'],
    [['休闲'], 4, '休闲开黑组队'],
  ])('the tags %j with %i players name a room "%s"', (tags, limit, title) => {
    expect(buildRoomTitle(tags, limit, '绝地求生')).toBe(title);
  });

  test('rooms are offered for named desktop games, the most popular first', () => {
    // `first` and `second` share a sort order, so the lower id decides. The last three must
    // disappear: one is recognised by its slug despite other separators and capitals, one by its
    // name, and one has a blank name.
    const games = [
      { id: 1, name: 'unranked' },
      { id: 3, name: 'second', sort_order: 5 },
      { id: 2, name: 'first', sort_order: 5 },
      { id: 4, name: '王者', slug: 'Honor_of Kings', sort_order: 9 },
      { id: 5, name: '某某手游' },
      { id: 6, name: ' ' },
    ];
    expect(roomGames(games).map(({ name }) => name)).toEqual(['first', 'second', 'unranked']);
  });

  // The first row is cut to the general limits of 2 and 10. In the second the maximum lies below
  // the minimum and is raised to it, which leaves a single choice.
  test.each([
    [1, 20, 2, 10],
    [6, 4, 6, 6],
  ])('a game for %i to %i players has rooms of %i to %i', (min_players, max_players, lower, upper) => {
    expect(playerBounds({ min_players, max_players })).toEqual({ lower, upper });
  });

  test('a member joining only raises the edit form’s limit, while a new room name resets the form', () => {
    const root = testRoot();
    const cache = new QueryClient();
    // `room` is spread last, so each call overrides only the props it names.
    const dialog = (room: Partial<EditRoomDialogProps>) => (
      <QueryClientProvider client={cache}>
        <EditRoomDialog
          open
          {...{ roomId: 'room_1', roomName: '旧名', description: '', maxPlayers: 5, currentPlayers: 2, tags: ['休闲'] }}
          {...{ onClose() {}, onSaved() {}, ...room }}
        />
      </QueryClientProvider>
    );
    const show = (room: Partial<EditRoomDialogProps>) => act(() => root.render(dialog(room)));
    show({});
    const name = document.querySelector('input') as HTMLInputElement;
    typeInto(name, '正在输入');
    // The number of members isn't part of the form's `source`, so the typed name stays while the
    // limit of 5 is shown as 7.
    show({ currentPlayers: 7 });
    expect([name.value, document.querySelector('[role=combobox]')?.textContent]).toEqual(['正在输入', '7人']);
    // A changed room name gives a new `source`, and the typed text is replaced.
    show({ roomName: '新名' });
    expect(name.value).toBe('新名');
  });

  describe('a created room', () => {
    // Lets a test decide when the request is answered, so that it can hide or reopen the dialog
    // while publishing is under way.
    let answer: () => void;
    const on = { onClose: vi.fn(), onSuccess: vi.fn() };
    let show: (state: { mode?: 'visible' | 'hidden'; open?: boolean }) => void;
    const name = () => document.querySelector<HTMLInputElement>('[placeholder=请输入房间名称]');

    beforeEach(async () => {
      // `on` is shared by the tests of this block, so its recorded calls must be cleared.
      vi.clearAllMocks();
      const answered = new Promise<void>((resolve) => {
        answer = resolve;
      });
      // Every request waits for `answer` and then gets the same body, whose id is what allows the
      // room to be entered.
      vi.stubGlobal('fetch', async () => {
        await answered;
        return Response.json({ code: 0, data: { id: 'room_1' } });
      });
      const root = testRoot();
      const cache = new QueryClient();
      // The game brings its own guild, without which publishing would stop at the guild check.
      const games = [{ id: 1, name: '瓦', guild_id: '1' }];
      // A hidden `Activity` keeps the dialog's state but cleans up its effects, which stands for a
      // page that was left with the dialog open.
      show = ({ mode = 'visible', open = true }) =>
        act(() =>
          root.render(
            <QueryClientProvider client={cache}>
              <Activity mode={mode}>
                <CreateRoomDialog open={open} gameId={1} gameOptions={games} {...on} />
              </Activity>
            </QueryClientProvider>,
          ),
        );
      show({});
      typeInto(name(), '开黑');
      // After this click the request is pending, and each test starts from there.
      await act(async () => findButton('发布房间')?.click());
    });

    test.each([
      ['visible', 1],
      ['hidden', 0],
    ] as const)('closes the dialog while its page is %s, and is entered %i times', async (mode, entries) => {
      // Hiding the page must only prevent entering: the dialog is still closed once, as its room
      // was made.
      show({ mode });
      await act(async () => answer());
      await vi.waitFor(() => expect(on.onClose).toHaveBeenCalledTimes(1));
      expect(on.onSuccess).toHaveBeenCalledTimes(entries);
    });

    // The typed name survives closing, so it is replaced here to look like the next room's entry.
    // That difference is what makes `finish` keep the form.
    test('leaves the dialog alone that was closed and opened again for the next room', async () => {
      show({ open: false });
      show({});
      typeInto(name(), '第二间');
      await act(async () => answer());
      // The button has this text again only when publishing has ended, so the checks below can't
      // pass too early.
      await vi.waitFor(() => expect(findButton('发布房间')).toBeDefined());
      expect([name()?.value, on.onClose.mock.calls, on.onSuccess.mock.calls]).toEqual(['第二间', [], []]);
    });
  });
});
