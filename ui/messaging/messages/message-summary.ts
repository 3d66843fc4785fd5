import type { ChatMessage } from '../formats/chat-message.ts';
import { messagePlainText } from '../formats/game-card.ts';

const KINDS: Partial<Record<ChatMessage['type'], string>> = { image: '[图片]', file: '[文件]' };

/** Still Markdown: the escapes are removed when the quote is displayed. */
const quoteOf = ({ type, content }: ChatMessage): string => content || KINDS[type] || '[消息]';

/** A one-line plain-text summary, for places that can't show a picture or card. */
export const messageSummary = (message: ChatMessage): string => messagePlainText(quoteOf(message));

/** The message as the composer's reply bar shows it. */
export const replyTarget = (message: ChatMessage) => ({
  id: message.id,
  name: message.author ?? '',
  content: messageSummary(message),
});

/** The custom data for a reply to this message. */
export const replyData = (message: ChatMessage): string =>
  JSON.stringify({ replyToId: message.id, replyToAuthor: message.author, replyToContent: quoteOf(message) });
