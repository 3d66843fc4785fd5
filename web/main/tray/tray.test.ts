import { describe, expect, test, vi } from 'vitest';
import { startSignedIn, stopTime } from '../../../tests/helpers/desktop-process.ts';

stopTime();

async function startTray() {
  const desktop = await startSignedIn({ isWindows: true });
  const { Tray, screen, windows, say, pass } = desktop;
  const [tray] = Tray.all;
  if (!tray) throw new Error('No icon in the tray');
  const logo = tray.image;
  const message = (conversationID: string, more: object = {}) =>
    say('MainWindow', 'notification:new-message', {
      conversationID,
      userID: conversationID.slice(3),
      avatar: '',
      name: conversationID,
      text: '你好',
      ...more,
    });
  return {
    ...desktop,
    tray,
    message,
    channelMessage: (id: string) =>
      message(`GROUPch_${id}`, { targetType: 'channel', targetUrl: `/channels/g/${id}`, userID: '9' }),
    /** Puts the pointer on the icon, over the pop-up or somewhere else. */
    async point(where: 'icon' | 'popup' | 'elsewhere') {
      const { x, y } = where === 'popup' ? (windows.TrayNotificationPopup?.getBounds() ?? { x: 0, y: 0 }) : tray.bounds;
      screen.cursor = where === 'elsewhere' ? { x: 0, y: 0 } : { x: x + 1, y: y + 1 };
      tray.emit(where === 'icon' ? 'mouse-enter' : 'mouse-leave');
      await pass(0);
    },
    /** The payload that the pop-up receives once its page is ready. */
    shown() {
      say('TrayNotificationPopup', 'tray:ready');
      return windows.TrayNotificationPopup?.webContents.sent.at(-1)?.[1];
    },
    async flashes() {
      const images = new Set();
      for (let beats = 0; beats < 3; beats += 1) {
        images.add(tray.image);
        await pass(500);
      }
      return images.size > 1;
    },
    hasLogo: () => tray.image === logo,
  };
}

describe('tray', () => {
  test('the icon flashes while something is unread, and pauses on hover', async () => {
    const { say, message, point, flashes, hasLogo } = await startTray();
    message('C2C1');
    expect(await flashes()).toBe(false);
    say('MainWindow', 'notification:unread-count', 1);
    expect(await flashes()).toBe(true);
    await point('icon');
    expect(await flashes()).toBe(false);
    await point('elsewhere');
    expect(await flashes()).toBe(true);

    for (const [page, handled] of [
      ['TrayNotificationPopup', 'tray:friend-request-click'],
      ['MainWindow', 'notification:friend-requests-handled'],
    ] as const) {
      say('MainWindow', 'notification:friend-request');
      say('MainWindow', 'notification:unread-count', 0);
      expect(await flashes()).toBe(true);
      say(page, handled);
      expect([await flashes(), hasLogo()]).toEqual([false, true]);
    }
  });

  test('the pop-up is shown while the pointer is over the icon or the pop-up', async () => {
    const { windows, message, point, pass } = await startTray();
    message('C2C1');
    await pass(100);
    const popup = windows.TrayNotificationPopup;
    expect(popup?.isVisible()).toBe(false);
    await point('icon');
    expect([popup?.isVisible(), popup?.isFocused(), popup?.recorded.level]).toEqual([true, false, 'pop-up-menu']);
    await point('popup');
    await pass(5000);
    expect(popup?.isVisible()).toBe(true);
    await point('elsewhere');
    await pass(100);
    expect(popup?.isVisible()).toBe(true);
    await pass(150);
    expect(popup?.isVisible()).toBe(false);
  });

  test('up to five conversations have a card, the latest first, and a click opens its conversation', async () => {
    const { windows, say, message, channelMessage, point, shown, pass } = await startTray();
    for (const id of [1, 2, 3, 4, 5]) message(`C2C${id}`);
    channelMessage('6');
    message('C2C2', { text: '长'.repeat(300) });
    say('MainWindow', 'notification:friend-request');
    await point('icon');
    expect(shown()).toMatchObject({
      title: '新消息 (7)',
      cards: [
        { key: 'C2C2', unread: 2, text: '长'.repeat(200) },
        { key: 'GROUPch_6' },
        { key: 'C2C5' },
        { key: 'C2C4' },
        { key: 'C2C3' },
      ],
      friendRequestUnread: 1,
    });
    expect(windows.TrayNotificationPopup?.getBounds().height).toBe(440);

    say('TrayNotificationPopup', 'tray:card-click', 'C2C2');
    expect(windows.ChatWindow?.webContents.getURL()).toBe('app://./chat?userId=2');
    await pass(0);
    say('TrayNotificationPopup', 'tray:card-click', 'GROUPch_6');
    expect(windows.MainWindow?.webContents.sent).toContainEqual(['app:navigate', 'channels/g/6']);
    expect(windows.TrayNotificationPopup?.getBounds().height).toBe(320);

    const dismissed = windows.TrayNotificationPopup;
    say('TrayNotificationPopup', 'tray:dismiss-all');
    expect([dismissed?.isDestroyed(), windows.TrayNotificationPopup]).toEqual([true, undefined]);
    message('C2C1');
    expect(windows.TrayNotificationPopup?.getBounds().height).toBe(140);
  });

  test('a channel keeps its card until the user is back in the main window', async () => {
    const { windows, say, message, channelMessage, point, shown, flashes, pass } = await startTray();
    windows.MainWindow?.blur();
    message('C2C1');
    channelMessage('6');
    say('MainWindow', 'notification:unread-count', 0);
    await point('icon');
    expect(shown()).toMatchObject({ title: '新消息 (1)', cards: [{ key: 'GROUPch_6' }] });
    await point('elsewhere');
    expect(await flashes()).toBe(false);

    channelMessage('7');
    message('C2C1');
    say('MainWindow', 'notification:unread-count', 1);
    await point('icon');
    say('TrayNotificationPopup', 'tray:card-click', 'GROUPch_6');
    expect([windows.MainWindow?.isFocused(), windows.TrayNotificationPopup?.isVisible()]).toEqual([true, true]);
    await point('elsewhere');
    await pass(200);
    expect([windows.TrayNotificationPopup, await flashes()]).toEqual([undefined, false]);
    message('C2C1');
    await point('icon');
    expect(shown()).toMatchObject({ cards: [{ key: 'C2C1', unread: 2 }] });
  });

  test('signing out clears the state for the next user', async () => {
    const { windows, say, message, point, flashes, pass } = await startTray();
    message('C2C1');
    say('MainWindow', 'notification:unread-count', 1);
    await pass(0);
    await point('icon');
    say('MainWindow', 'auth:logout');
    await pass(0);
    expect(windows.TrayNotificationPopup).toBeUndefined();
    await point('elsewhere');
    expect(await flashes()).toBe(false);
  });

  test('a click on the icon stops the flashing, once the pointer has left', async () => {
    const { windows, say, message, tray, point, pass, flashes } = await startTray();
    windows.MainWindow?.hide();
    message('C2C1');
    say('MainWindow', 'notification:unread-count', 1);
    await pass(0);
    await point('icon');
    tray.emit('click');
    expect(windows.MainWindow?.isVisible()).toBe(true);
    await point('elsewhere');
    await pass(200);
    expect([windows.TrayNotificationPopup, await flashes()]).toEqual([undefined, false]);
    say('MainWindow', 'notification:unread-count', 2);
    await point('icon');
    expect(windows.TrayNotificationPopup?.isVisible()).toBe(true);
    await point('elsewhere');
    expect(await flashes()).toBe(true);
  });

  test('the menu and a click restore the main window, or quit', async () => {
    const { app, windows, tray } = await startTray();
    const menu = tray.menu;
    for (const back of [() => menu?.choose('显示主窗口'), () => tray.emit('click')]) {
      windows.MainWindow?.minimize();
      back();
      expect([windows.MainWindow?.isMinimized(), windows.MainWindow?.isFocused()]).toEqual([false, true]);
    }
    const quitting = vi.fn();
    app.on('before-quit', quitting);
    menu?.choose('退出');
    expect(quitting).toHaveBeenCalled();
  });
});
