// Searches a channel's loaded messages and members, and formats the results.
import { recordsOf, textOf } from '../../../kit/record.ts';
import type { ChatMessage } from '../../../messaging/formats/chat-message.ts';
import { messagePlainText } from '../../../messaging/formats/game-card.ts';
import type { GuildMember } from '../../../service/guild/guild.ts';
import { displayName, type SenderNames } from '../senders.ts';

/** Built when the items change, so that each keystroke only compares strings. */
type SearchIndex<Item> = readonly { item: Item; text: string }[];

/**
 * Fields are joined by a space, so a query can span two neighbours: "阿飞 7" matches a sender's name
 * followed by the id. Empty fields are dropped first and leave no double spaces.
 */
const searchText = (fields: unknown[]) => fields.filter(Boolean).join(' ').toLowerCase();

/**
 * Must lower the case just as `searchText` does, or a query with capitals would match nothing.
 */
export const searchKey = (query: string): string => query.trim().toLowerCase();

/**
 * An empty key is part of every text, so it returns all items in their order.
 */
export const search = <Item>(index: SearchIndex<Item>, key: string): Item[] =>
  index.filter(({ text }) => text.includes(key)).map(({ item }) => item);

/**
 * Date rows are separators, not messages. The displayed name is indexed, so an author's name that
 * a remark or nickname replaces isn't found.
 */
export const indexMessages = (rows: readonly ChatMessage[], names: SenderNames): SearchIndex<ChatMessage> =>
  rows
    .filter(({ type }) => type !== 'date')
    .map((row) => ({
      item: row,
      text: searchText([
        displayName(row, names),
        row.senderUserId,
        messagePlainText(row.content ?? ''),
        row.fileName,
        row.inviteTitle,
        row.serverName,
        row.serverType,
        row.replyToAuthor,
        messagePlainText(row.replyToContent ?? ''),
      ]),
    }));

/** The member's bio, region and role names, where present. */
export const memberDetails = ({ bio, ip_location, roles }: GuildMember): string[] =>
  [bio, ip_location, ...recordsOf(roles).map(({ name }) => name)].map(textOf).filter(Boolean);

export const indexMembers = (members: readonly GuildMember[]): SearchIndex<GuildMember> =>
  members.map((member) => ({
    item: member,
    text: searchText([member.user_id, member.nickname, ...memberDetails(member)]),
  }));

/**
 * The type is tested before the content, so an image shows its label even if it has content.
 */
export function messagePreview({ type, fileName, inviteTitle, content, replyToContent }: ChatMessage): string {
  if (type === 'image') return '[图片]';
  if (type === 'file') return fileName ? `[文件] ${fileName}` : '[文件]';
  if (type === 'invite_link') return inviteTitle || '[频道邀请]';
  // `||` also passes over an empty string, so a reply without text of its own shows the quoted
  // text.
  return messagePlainText(content || replyToContent || '');
}
