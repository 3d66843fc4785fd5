// Searches the message history; each new query replaces the previous one.
import { disposables } from '../../kit/disposables.ts';
import { type Clock, systemClock } from '../../kit/flow.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { peerOfConversation } from '../formats/conversation-id.ts';
import { messagePlainText } from '../formats/game-card.ts';
import { imSession } from '../session/im.ts';
import type { IMSession } from '../session/im-session.ts';
import { type ChatAnswers, TYPES } from '../session/sdk.ts';

/** A direct conversation with a matching message. */
interface MessageSearchHit {
  conversationID: string;
  userID: string;
  text: string;
}

interface MessageSearchState {
  searching: boolean;
  hits: readonly MessageSearchHit[];
  error: string;
}

interface MessageSearch extends Observable<MessageSearchState> {
  /** Returns a function that cancels the search. */
  ask(query: string): () => void;
}

const PAUSE = 500;
const NOTHING: MessageSearchState = { searching: false, hits: [], error: '' };

export function createMessageSearch(
  session: Pick<IMSession, 'getIM' | 'isIMReady' | 'onIMReady'> = imSession,
  clock: Clock = systemClock,
): MessageSearch {
  const state = createStore(NOTHING);
  return {
    get: state.get,
    subscribe: state.subscribe,

    ask(query) {
      const owned = disposables();
      const words = query.trim();
      state.set(words ? { ...NOTHING, searching: true } : NOTHING);
      const finish = (found: Partial<MessageSearchState>) => {
        if (!owned.disposed) state.set({ ...NOTHING, ...found });
      };
      const search = async () => {
        const im = session.isIMReady() ? session.getIM() : undefined;
        if (!im) return finish({ error: '聊天服务未连接，请稍后重试' });
        try {
          const { data } = await im.searchCloudMessages({ keywordList: [words], count: 20 });
          finish({ hits: readHits(data.searchResultList) });
        } catch (error) {
          console.error('[消息搜索] 失败:', error);
          finish({ error: '聊天记录搜索失败，请稍后重试' });
        }
      };
      if (words) owned.add(session.onIMReady(() => owned.add(clock.after(PAUSE, search))));
      return owned.dispose;
    },
  };
}

type Found = ChatAnswers['searchCloudMessages']['searchResultList'];

const readHits = (found: Found | undefined): MessageSearchHit[] =>
  (found ?? []).flatMap(({ conversationID, messageList, messageCount }) => {
    const userID = peerOfConversation(conversationID);
    return userID ? [{ conversationID, userID, text: textOf(messageList?.[0], messageCount) }] : [];
  });

function textOf(message: Found[number]['messageList'][number] | undefined, count: number): string {
  if (!message) return count > 0 ? `${count} 条相关记录` : '[消息]';
  if (message.type === TYPES.MSG_IMAGE) return '[图片]';
  if (message.type === TYPES.MSG_FILE) return '[文件]';
  const text = message.type === TYPES.MSG_TEXT && message.payload?.text;
  return typeof text === 'string' ? messagePlainText(text) : '[消息]';
}
