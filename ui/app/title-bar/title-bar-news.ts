/** The title bar's state. Kept at module level: the bar unmounts on some pages, and the events aren't sent again. */
import { createStore } from '../../kit/store.ts';
import { desktop } from '../../service/desktop.ts';

interface TitleBarNews {
  unread: number;
  friendRequests: number;
  /** The chat SDK's network state. */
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
