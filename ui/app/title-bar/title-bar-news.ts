/** What the title bar has been told. It is kept for the window: some pages stand without the bar, and nobody tells it again. */
import { createStore } from '../../kit/store.ts';
import { desktop } from '../../service/desktop.ts';

interface TitleBarNews {
  unread: number;
  friendRequests: number;
  /** Of the messaging cloud. */
  network: number;
  /** The version that has been downloaded. */
  update?: string;
}

export const titleBarNews = createStore<TitleBarNews>({ unread: 0, friendRequests: 0, network: 2 });

const tell = (news: Partial<TitleBarNews>) => titleBarNews.set({ ...titleBarNews.get(), ...news });

addEventListener('im:unread-count-updated', ({ detail }) => tell({ unread: detail ?? 0 }));
addEventListener('im:friend-request-count-updated', ({ detail }) =>
  tell({ friendRequests: Math.max(0, Number(detail) || 0) }),
);
addEventListener('im:net-state-change', ({ detail }) => tell({ network: detail ?? 2 }));
desktop.updater?.onUpdateDownloaded(({ version }) => tell({ update: version }));
desktop.updater?.onUpdateNotAvailable(() => tell({ update: undefined }));
