// The windows beside the main one, each brought into a telling state for its picture.
import type { Page } from 'playwright-core';
import { IpcChannels } from '../../bridge/channels.ts';
import type { TrayNotificationPayload, UpdateInfo, UpdateProgress } from '../../bridge/payloads.ts';
import type { Application } from '../bench/application.ts';

type Shoot = (page: Page, name: string) => Promise<void>;

export async function showLogin(application: Application, shoot: Shoot): Promise<void> {
  const login = await application.visiblePage('/login');
  // all() doesn't wait: without waiting for the first tab, it could return an empty list and no
  // picture would be taken.
  const tabs = await login
    .getByRole('tab')
    .first()
    .waitFor()
    .then(() => login.getByRole('tab').all());
  for (const [place, tab] of tabs.entries()) {
    await tab.click();
    // entries() counts from 0, so the first tab gives login-1.
    await shoot(login, `login-${place + 1}`);
  }
}

export async function showChat(application: Application, main: Page, shoot: Shoot): Promise<void> {
  await main.getByRole('button', { name: '消息', exact: true }).click();
  const chat = await application.visiblePage('/chat');
  const friend = chat.getByRole('navigation', { name: '会话' }).getByText('橘子汽水');
  // The conversation list has to be filled before the first picture; the second shows the same
  // window with this conversation open.
  await friend.waitFor();
  await shoot(chat, 'chat');
  await friend.click();
  await shoot(chat, 'chat-conversation');
}

/** The overlay shows while the main window is in voice. */
export const showOverlay = async (application: Application, shoot: Shoot): Promise<void> =>
  shoot(await application.visiblePage('/voice-overlay'), 'overlay');

export async function showTrayPopup(application: Application, shoot: Shoot): Promise<void> {
  // The name doubles as the key, so two cards need different names.
  const card = (name: string, text: string, unread: number) =>
    ({ key: name, type: 'message', avatar: '/images/default-avatar.png', name, text, unread }) as const;
  // The 4 in the title is the sum of the parts: 1 and 2 unread messages on the cards plus 1 friend
  // request.
  const news: TrayNotificationPayload = {
    title: '新消息 (4)',
    cards: [card('闲聊大厅', '小满: 五排缺一个打野', 1), card('橘子汽水', '八点半上线，别迟到', 2)],
    friendRequestUnread: 1,
  };
  // The window is opened directly and then fed over its IPC channel, so the picture needs no real
  // message to arrive.
  const { page, send } = await application.openWindow('/tray-notification', { width: 280, height: 260 });
  send(IpcChannels.tray.UPDATE, news);
  await shoot(page, 'tray-popup');
}

export async function showUpdater(application: Application, shoot: Shoot): Promise<void> {
  const info: UpdateInfo = { version: '1.1.0', currentVersion: '1.0.0' };
  // The numbers agree with each other: 54 of 90 million bytes are 60 percent, and the remaining 36
  // million take 6 seconds at this speed.
  const progress: UpdateProgress = { percent: 60, transferred: 54e6, total: 90e6, bytesPerSecond: 6e6 };
  const { page, send } = await application.openWindow('/updater', { width: 880, height: 600 });
  // The offer goes before the progress, so the window knows the version when the download's
  // numbers arrive.
  send(IpcChannels.update.AVAILABLE, info);
  send(IpcChannels.update.PROGRESS, progress);
  await shoot(page, 'updater');
}
