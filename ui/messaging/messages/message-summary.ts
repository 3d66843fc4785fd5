import type { ChatMessage } from '../formats/chat-message.ts';

const KINDS: Partial<Record<ChatMessage['type'], string>> = { image: '[图片]', file: '[文件]' };

/** A message in a line of text, for where its picture or card can't stand. */
export const messageSummary = ({ type, content }: ChatMessage): string => content || KINDS[type] || '[消息]';

/** The message as the composer's reply bar shows it. */
export const replyTarget = (message: ChatMessage) => ({
  id: message.id,
  name: message.author ?? '',
  content: messageSummary(message),
});

/** The custom data of a message that answers this one. */
export const replyData = (message: ChatMessage): string =>
  JSON.stringify({ replyToId: message.id, replyToAuthor: message.author, replyToContent: messageSummary(message) });
