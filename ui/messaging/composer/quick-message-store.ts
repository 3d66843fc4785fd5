// The phrases that a user sends with one click, kept on this machine.
import { isText, readRecord } from '../../kit/record.ts';
import { readStored, userKey, writeStored } from '../../service/storage.ts';
import { toast } from '../../service/window/toast-store.ts';

export interface QuickMessage {
  id: string;
  title: string;
  content: string;
  createdAt: number;
  updatedAt: number;
}

export const QUICK_MESSAGE_LIMIT = 20;
export const QUICK_MESSAGE_TITLE_MAX_LENGTH = 20;
export const QUICK_MESSAGE_CONTENT_MAX_LENGTH = 200;

const KEY = 'zovo_quick_messages';

const createQuickMessageId = (): string => crypto.randomUUID();

export function getQuickMessages(): QuickMessage[] {
  const stored = readStored(userKey(KEY));
  return Array.isArray(stored) ? stored.flatMap((item) => readMessage(item) ?? []) : [];
}

function readMessage(item: unknown): QuickMessage | undefined {
  const { id, title, content, createdAt, updatedAt } = readRecord(item) ?? {};
  if (!isText(id) || !isText(title) || !isText(content)) return undefined;
  return { id, title, content, createdAt: Number(createdAt) || 0, updatedAt: Number(updatedAt) || 0 };
}

/** Returns the stored phrases: the old ones if saving failed. */
export function saveQuickMessages(messages: QuickMessage[]): QuickMessage[] {
  if (!writeStored(userKey(KEY), messages.slice(0, QUICK_MESSAGE_LIMIT))) toast('error', '保存失败');
  return getQuickMessages();
}

/** Replaces the edited phrase, or adds a new one at the top. Undefined if the content is blank. */
export function withQuickMessage(
  messages: QuickMessage[],
  form: Pick<QuickMessage, 'title' | 'content'>,
  edited?: QuickMessage,
  now = Date.now(),
): QuickMessage[] | undefined {
  const content = form.content.trim();
  const title = form.title.trim() || [...content].slice(0, QUICK_MESSAGE_TITLE_MAX_LENGTH).join('');
  if (!content) return undefined;
  if (!edited) return [{ id: createQuickMessageId(), title, content, createdAt: now, updatedAt: now }, ...messages];
  return messages.map((one) => (one.id === edited.id ? { ...one, title, content, updatedAt: now } : one));
}
