// A user's do-not-disturb channels in a guild: stored locally, and synced to the chat SDK at each change.
import { debug } from '../../kit/debug.ts';
import { listOf } from '../../kit/record.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';
import { getChannelGroupId } from '../../messaging/formats/conversation-id.ts';
import { getIM } from '../../messaging/session/im.ts';
import { type ChatClient, TYPES } from '../../messaging/session/sdk.ts';
import { readStored, writeStored } from '../../service/storage.ts';

/**
 * The value is the set of the muted channels' ids.
 */
export interface ChannelMute extends Observable<ReadonlySet<string>> {
  /** Takes effect at once; a failure of the storage or the chat is only logged. */
  toggle(channelId: string): Promise<void>;
}

/**
 * Asks for just the one SDK method used here, so a test can pass a small stub. Undefined means
 * that there is no chat to tell.
 */
type GetChat = () => Pick<ChatClient, 'setMessageRemindType'> | undefined;

/**
 * Storage is read once, at this call; each call creates a separate store that doesn't follow the
 * others.
 */
export function loadChannelMute(userId: string, guildId: string, getChat: GetChat = getIM): ChannelMute {
  // Empty if either id is empty, which turns off loading and saving, while toggling still works in
  // memory.
  const key = userId && guildId && `zovo:muted-channels:${userId}:${guildId}`;
  const { get, set, subscribe } = createStore<ReadonlySet<string>>(new Set(key ? load(key) : []));
  return {
    get,
    subscribe,
    toggle(channelId) {
      // The store changes first, as the steps below read the new set back with `get()`. Toggling
      // the same id twice removes it again.
      set(toggled(get(), channelId));
      if (key) save(key, [...get()]);
      else console.warn('[ChannelMute] 跳过持久化：缺少 currentUserId 或 guildId', { userId, guildId, channelId });
      // The client is looked up at each toggle, so one that becomes ready after loading is still
      // used.
      return tellChat(getChat(), channelId, get().has(channelId));
    },
  };
}

/**
 * Anything but a list of strings is reduced to what can be used: `["1",2,"3"]` gives 1 and 3, and
 * `{"1":true}` gives nothing.
 */
function load(key: string): string[] {
  const stored = readStored(key);
  if (stored === undefined) console.warn('[ChannelMute] load 失败，返回空集合:', key);
  const ids = listOf(stored).filter((id) => typeof id === 'string');
  debug('[ChannelMute] load', key, ids.length, ids);
  return ids;
}

/**
 * An unsuccessful write is just logged, so `toggle` goes on to tell the chat.
 */
function save(key: string, ids: string[]): void {
  if (writeStored(key, ids)) debug('[ChannelMute] save', key, ids.length, ids);
  else console.warn('[ChannelMute] save 失败，不影响本次 UI 交互:', key);
}

/**
 * A failed SDK call is caught here, so the promise still resolves and the muted set isn't rolled
 * back.
 */
async function tellChat(chat: ReturnType<GetChat>, channelId: string, muted: boolean): Promise<void> {
  const groupID = getChannelGroupId(channelId);
  if (!chat) return console.warn('[ChannelMute] IM 未就绪，跳过同步:', groupID);
  try {
    // A muted channel's messages are still accepted, but without a notification.
    const messageRemindType = muted ? TYPES.MSG_REMIND_ACPT_NOT_NOTE : TYPES.MSG_REMIND_ACPT_AND_NOTE;
    await chat.setMessageRemindType({ groupID, messageRemindType });
    debug('[ChannelMute] 同步到 IM 成功:', groupID, muted);
  } catch (error) {
    console.warn('[ChannelMute] 同步到 IM 失败（可能是群未创建/未加入）:', groupID, error);
  }
}
