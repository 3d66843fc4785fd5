// A page for `messaging.test.ts` with only the chat session: it keeps the rows of each conversation as the chat screens
// do.
import { createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { type ChatMessage, imMessageToChatMessage } from '../../ui/messaging/formats/chat-message.ts';
import { removeRevokedChatMessages } from '../../ui/messaging/formats/message-rows.ts';
import { getIM, onIMEvent, onIMReady, useIM } from '../../ui/messaging/session/im.ts';
import { EVENTS, type IMMessage, loadChat, TYPES } from '../../ui/messaging/session/sdk.ts';
import { useIMUnreadConversations } from '../../ui/messaging/unread-store.ts';

const rows = new Map<string, ChatMessage[]>();
let unread: Record<string, number> = {};

const add = (message: IMMessage) => {
  const row = imMessageToChatMessage(message, getIM()?.getLoginUser() ?? '');
  if (row) rows.set(message.conversationID, [...(rows.get(message.conversationID) ?? []), row]);
};

function Window() {
  useIM();
  const { unreadByConversation } = useIMUnreadConversations();
  unread = Object.fromEntries([...unreadByConversation].sort());
  return null;
}

const conversation = (id: string) => {
  const isGroup = id.startsWith('GROUP');
  return { to: id.replace(/^(C2C|GROUP)/, ''), conversationType: isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C };
};

const im = () => getIM() as NonNullable<ReturnType<typeof getIM>>;

const chat = {
  start() {
    onIMEvent('MESSAGE_RECEIVED', (messages) => messages.forEach(add));
    onIMEvent('MESSAGE_REVOKED', (messages) => {
      for (const [id, own] of rows) rows.set(id, removeRevokedChatMessages(own, messages, id));
    });
    createRoot(document.body).render(createElement(Window));
    return new Promise<void>((resolve) => onIMReady(resolve));
  },
  async say(to: string, content: string | { name: string; type: string; text: string }) {
    const target = conversation(to);
    const isText = typeof content === 'string';
    const payload = isText
      ? { text: content }
      : { file: new File([content.text], content.name, { type: content.type }) };
    const isImage = !isText && content.type.startsWith('image/');
    const create = isText ? 'createTextMessage' : isImage ? 'createImageMessage' : 'createFileMessage';
    const { data } = await im().sendMessage(im()[create]({ ...target, payload }));
    add(data.message);
    return data.message.sequence;
  },
  read: async (conversationID: string) => void (await im().setMessageRead({ conversationID })),
  join: (groupID: string) =>
    im()
      .joinGroup({ groupID })
      .then(
        ({ data }) => data.status,
        (error) => error.code as number,
      ),
  rows: (conversationID: string) =>
    (rows.get(conversationID) ?? []).map(({ type, content, imageUrl, fileUrl, isMine }) => {
      return { type, content, imageUrl, fileUrl, isMine };
    }),
  unread: () => unread,
  total: () => im().getTotalUnreadMessageCount(),
  /** Lists the given methods and our constants that the loaded SDK lacks or defines differently. */
  async missing(calls: string[]) {
    const library = (await loadChat()) as unknown as Record<'EVENT' | 'TYPES', Record<string, unknown>> &
      Awaited<ReturnType<typeof loadChat>>;
    const client = library.create({ SDKAppID: 1 }) as unknown as Record<string, unknown>;
    const wrong = (real: Record<string, unknown>, ours: object) =>
      Object.entries(ours).flatMap(([name, value]) => (real[name] === value ? [] : [name]));
    return [
      ...wrong(library.EVENT, EVENTS),
      ...wrong(library.TYPES, TYPES),
      ...calls.filter((name) => typeof client[name] !== 'function'),
    ];
  },
};

export type Chat = typeof chat;
Object.assign(globalThis, { chat });
