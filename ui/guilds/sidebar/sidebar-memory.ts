import { createStore } from '../../kit/store.ts';
import { createPersonMemory } from '../../messaging/people/person-memory.ts';

export type SidebarMemory = ReturnType<typeof createSidebarMemory>;

/** Sidebar state that persists across guilds, although the sidebar is remounted for each. */
export const createSidebarMemory = () => ({
  /** The keys of the collapsed categories and voice channels. */
  folded: createStore<ReadonlySet<string>>(new Set()),
  hideMuted: createStore(false),
  people: createPersonMemory({ checkFailed: '[ChannelSidebar] 查询语音成员好友关系失败:' }),
});
