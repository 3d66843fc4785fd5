import type { ChatMessage } from '../formats/chat-message.ts';
import { messagePlainText } from '../formats/game-card.ts';

const KINDS: Partial<Record<ChatMessage['type'], string>> = { image: '[图片]', file: '[文件]' };

/** Still Markdown: whoever shows a quote takes the escapes out. */
const quoteOf = ({ type, content }: ChatMessage): string => content || KINDS[type] || '[消息]';

/** A message in a line of plain text, for where its picture or card can't stand. */
export const messageSummary = (message: ChatMessage): string => messagePlainText(quoteOf(message));

/** The message as the composer's reply bar shows it. */
export const replyTarget = (message: ChatMessage) => ({
  id: message.id,
  name: message.author ?? '',
  content: messageSummary(message),
});

/** The custom data of a message that answers this one. */
export const replyData = (message: ChatMessage): string =>
  JSON.stringify({ replyToId: message.id, replyToAuthor: message.author, replyToContent: quoteOf(message) });
