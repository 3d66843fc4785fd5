// The chat cloud's state: groups with their members, and one log for each conversation. Each user's view, from unread
// counts to the list of conversations, is computed on request.
import { randomUUID } from 'node:crypto';
import { type Conversation, type IMMessage, type Profile, TYPES } from '../../ui/messaging/session/sdk.ts';
import type { World } from '../service/world.ts';

/** An error response of the cloud, with its code. */
export class ChatRefusal extends Error {
  readonly code: number;

  constructor(code: number, message: string) {
    super(message);
    this.code = code;
  }
}

type Content = Pick<IMMessage, 'type' | 'payload'> & Partial<Pick<IMMessage, 'ID' | 'cloudCustomData' | 'time'>>;

interface Entry extends Content {
  ID: string;
  from: string;
  time: number;
  sequence: number;
  /** The entry's position among all messages of the cloud. */
  order: number;
  isRevoked: boolean;
  deletedFor: Set<string>;
}

export interface Log {
  /** The group's id, or both users' ids. */
  id: string;
  name: string;
  isGroup: boolean;
  members: Set<string>;
  entries: Entry[];
  /** For each member: the last sequence number read, and the last one cleared. */
  read: Map<string, number>;
  cleared: Map<string, number>;
  /** For each member of a group: the number of messages since they signed in or last read it. */
  live: Map<string, number>;
  /** Members whose list shows the conversation although it has no messages. */
  listed: Set<string>;
  /** Members who have muted the conversation. */
  quiet: Set<string>;
}

const PAGE = 20;

export class Cloud {
  private readonly logs = new Map<string, Log>();
  private readonly world: World;
  private count = 0;

  constructor(world: World) {
    this.world = world;
    for (let bucket = 0; bucket < 50; bucket++) this.addGroup(`gv_${bucket}`, '');
  }

  /** The total number of messages so far. */
  get order(): number {
    return this.count;
  }

  private add(id: string, name: string, isGroup: boolean, members: string[]): Log {
    const log: Log = {
      id,
      name,
      isGroup,
      members: new Set(members),
      entries: [],
      read: new Map(),
      cleared: new Map(),
      live: new Map(),
      listed: new Set(),
      quiet: new Set(),
    };
    this.logs.set(id, log);
    return log;
  }

  addGroup(id: string, name: string, members: string[] = []): Log {
    return this.add(id, name, true, members);
  }

  /** A room's group is created on first use, and outlives the room. */
  group(id: string): Log | undefined {
    const room = this.world.rooms.get(id);
    return this.logs.get(id) ?? (room && this.addGroup(id, room.room_name));
  }

  direct(one: string, other: string): Log {
    const members = [one, other].sort();
    const id = members.join('|');
    return this.logs.get(id) ?? this.add(id, '', false, members);
  }

  /** The log for a conversation id, from that user's point of view. */
  logOf(user: string, conversationID: string): Log {
    if (conversationID.startsWith('C2C')) return this.direct(user, conversationID.slice(3));
    const group = this.group(conversationID.replace(/^GROUP/, ''));
    if (!group) throw new ChatRefusal(10010, '群组不存在');
    if (!group.members.has(user)) throw new ChatRefusal(10007, '不是群成员');
    return group;
  }

  logsOf = (user: string): Log[] => [...this.logs.values()].filter((log) => log.members.has(user));

  post(log: Log, from: string, { ID, type, payload, cloudCustomData = '', time }: Content): Entry {
    this.count += 1;
    const entry: Entry = {
      ID: ID ?? `${from}-${randomUUID()}`,
      type,
      payload,
      cloudCustomData,
      from,
      time: time ?? Math.floor(Date.now() / 1000),
      sequence: (log.entries.at(-1)?.sequence ?? 0) + 1,
      order: this.count,
      isRevoked: false,
      deletedFor: new Set(),
    };
    // Messages of the broadcast groups are transient and not stored.
    if (!log.id.startsWith('gv_')) log.entries.push(entry);
    return entry;
  }

  profile(id: string): Profile {
    const user = this.world.users.get(Number(id));
    return { userID: id, nick: user?.nickname ?? '', avatar: user?.avatar ?? '' } as Profile;
  }

  private conversationIdOf(user: string, log: Log): string {
    return log.isGroup ? `GROUP${log.id}` : `C2C${this.peerOf(user, log)}`;
  }

  peerOf = (user: string, log: Log): string => [...log.members].find((member) => member !== user) ?? user;

  message(user: string, log: Log, { deletedFor, order, ...entry }: Entry): IMMessage {
    const { nick, avatar } = this.profile(entry.from);
    return {
      ...entry,
      conversationID: this.conversationIdOf(user, log),
      conversationType: log.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      to: log.isGroup ? log.id : this.peerOf(entry.from, log),
      flow: entry.from === user ? 'out' : 'in',
      status: 'success',
      nick,
      avatar,
      isDeleted: deletedFor.has(user),
    } as IMMessage;
  }

  private shown(user: string, log: Log): Entry[] {
    const cleared = log.cleared.get(user) ?? 0;
    return log.entries.filter(({ sequence, deletedFor }) => sequence > cleared && !deletedFor.has(user));
  }

  /** The page of messages before the one given, or the last one. */
  history(user: string, log: Log, before?: string) {
    const shown = this.shown(user, log);
    const end = before ? shown.findIndex(({ ID }) => ID === before) : shown.length;
    const start = Math.max(0, end - PAGE);
    return {
      messageList: shown.slice(start, Math.max(0, end)).map((entry) => this.message(user, log, entry)),
      isCompleted: start === 0,
      nextReqMessageID: start === 0 ? '' : (shown[start]?.ID ?? ''),
    };
  }

  since(user: string, order: number): IMMessage[] {
    return this.logsOf(user).flatMap((log) =>
      log.entries.filter((entry) => entry.order > order).map((entry) => this.message(user, log, entry)),
    );
  }

  markRead(user: string, log: Log): void {
    log.read.set(user, log.entries.at(-1)?.sequence ?? 0);
    log.live.delete(user);
  }

  /** All our groups are meeting groups, which have no unread count in the cloud: the SDK counts their live messages. */
  private unreadOf(user: string, log: Log): number {
    if (log.isGroup) return log.live.get(user) ?? 0;
    const read = log.read.get(user) ?? 0;
    return this.shown(user, log).filter((one) => one.sequence > read && one.from !== user && !one.isRevoked).length;
  }

  unread(user: string): number {
    const counts = this.logsOf(user).map((log) => (log.quiet.has(user) ? 0 : this.unreadOf(user, log)));
    return counts.reduce((total, count) => total + count, 0);
  }

  conversation(user: string, log: Log): Conversation {
    const last = this.shown(user, log).at(-1);
    const message = last && this.message(user, log, last);
    return {
      conversationID: this.conversationIdOf(user, log),
      type: log.isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
      unreadCount: this.unreadOf(user, log),
      messageRemindType: log.quiet.has(user) ? TYPES.MSG_REMIND_ACPT_NOT_NOTE : TYPES.MSG_REMIND_ACPT_AND_NOTE,
      ...(message && { lastMessage: { ...message, lastTime: message.time, fromAccount: message.from } }),
      ...(log.isGroup
        ? { groupProfile: { groupID: log.id, name: log.name } }
        : { userProfile: this.profile(this.peerOf(user, log)) }),
    } as Conversation;
  }

  /** Newest first; a direct conversation exists once it has a message. */
  conversations(user: string): Conversation[] {
    const latest = (log: Log) => this.shown(user, log).at(-1)?.order ?? 0;
    return this.logsOf(user)
      .filter((log) => log.isGroup || log.listed.has(user) || latest(log) > 0)
      .sort((a, b) => latest(b) - latest(a))
      .map((log) => this.conversation(user, log));
  }

  /** For a conversation with several hits, the cloud returns only their count. */
  search(user: string, words: string[], count: number) {
    return this.logsOf(user)
      .map((log) => {
        const hits = this.shown(user, log).filter(({ isRevoked, payload }) => {
          const text = String(payload.text ?? payload.fileName ?? '').toLowerCase();
          return !isRevoked && words.some((word) => text.includes(word.toLowerCase()));
        });
        return {
          conversationID: this.conversationIdOf(user, log),
          messageCount: hits.length,
          messageList: hits.length === 1 ? hits.map((entry) => this.message(user, log, entry)) : [],
        };
      })
      .filter(({ messageCount }) => messageCount > 0)
      .slice(0, count);
  }
}
