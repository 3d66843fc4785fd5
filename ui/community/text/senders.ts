// The display names and merit levels of the senders in a channel.
import { textOf, trimmedText } from '../../kit/record.ts';
import type { ChatMessage } from '../../messaging/formats/chat-message.ts';
import type { GuildMember } from '../../service/guild/guild.ts';
import { memberMeritLabel } from '../../service/guild/guild-members.ts';
import type { Friend } from '../../service/people/friend.ts';

/** By sender id. */
export type SenderNames = ReadonlyMap<string, string>;

export interface ChannelSenders {
  /** A friend's remark, else the nickname in the guild. */
  names: SenderNames;
  meritOf(message: ChatMessage): string | undefined;
}

/** An account id such as "u_123" is also indexed by its number. */
function memberIdKeys(id: unknown): string[] {
  const text = textOf(id).trim();
  if (!text) return [];
  const digits = /\d+$/.exec(text)?.[0];
  return digits && digits !== text ? [text, digits] : [text];
}

const memberNameKey = (name: unknown) => trimmedText(name).toLowerCase();

export const displayName = ({ senderUserId = '', author }: ChatMessage, names: SenderNames): string | undefined =>
  names.get(senderUserId) ?? author;

export function channelSenders(members: readonly GuildMember[], friends: readonly Friend[]): ChannelSenders {
  // One member's public number can be another's user id, so user ids are written last and win.
  const byId = new Map<string, GuildMember>();
  for (const field of ['uid', 'user_id'] as const) {
    for (const member of members) for (const key of memberIdKeys(member[field])) byId.set(key, member);
  }

  const names = new Map<string, string>();
  for (const [key, { nickname }] of byId) if (nickname) names.set(key, textOf(nickname));
  for (const { user_id, remark } of friends) if (user_id && remark) names.set(String(user_id), textOf(remark));

  const meritByName = new Map<string, string>();
  for (const member of members) {
    const [key, label] = [memberNameKey(member.nickname), memberMeritLabel(member)];
    if (key && label) meritByName.set(key, label);
  }

  return {
    names,
    meritOf(message) {
      const [member] = memberIdKeys(message.senderUserId).flatMap((key) => byId.get(key) ?? []);
      if (member) return memberMeritLabel(member);
      return (
        meritByName.get(memberNameKey(displayName(message, names))) ?? meritByName.get(memberNameKey(message.author))
      );
    },
  };
}
