import { createStore } from '../../kit/store.ts';
import { createPersonMemory } from '../../messaging/people/person-memory.ts';

export type SidebarMemory = ReturnType<typeof createSidebarMemory>;

/** What the sidebar keeps from one guild to the next, though it is mounted anew for each. */
export const createSidebarMemory = () => ({
  /** The keys of what is folded away. */
  folded: createStore<ReadonlySet<string>>(new Set()),
  hideMuted: createStore(false),
  people: createPersonMemory({ checkFailed: '[ChannelSidebar] 查询语音成员好友关系失败:' }),
});
