import type { ChatMessage } from '../formats/chat-message.ts';

const KINDS: Partial<Record<ChatMessage['type'], string>> = { image: '[图片]', file: '[文件]' };

/** A message in a line of text, for where its picture or card can't stand. */
export const messageSummary = ({ type, content }: ChatMessage): string => content || KINDS[type] || '[消息]';
