// The state shared by all groups of operations. Records use the field names of the service's responses.
import { EventEmitter } from 'node:events';
import type { Bounty } from './rules/bounties.ts';
import { emptyCatalogue } from './rules/catalogue.ts';
import type { CreditEvent } from './rules/credit.ts';
import type { Coach, Order, Withdrawal } from './rules/marketplace.ts';
import { Sessions } from './sessions.ts';

export interface Activity {
  type: string;
  name: string;
  detail?: string;
  icon?: string;
}

export interface Privacy {
  show_activity_status: boolean;
  allow_direct_messages: boolean;
  add_friend_everyone: boolean;
  add_friend_friends_of_friends: boolean;
  add_friend_channel_members: boolean;
}

export interface User {
  id: number;
  /** The public number that people search for. */
  uid: number;
  nickname: string;
  avatar: string;
  cover: string;
  /** The picture around the avatar; empty without one. */
  avatar_frame: string;
  bio: string;
  gender: 'male' | 'female' | 'unknown';
  ip_location: string;
  phone: string;
  password: string;
  /** The WeChat account that signs in as this user; empty without one. */
  wechat: string;
  real_name_verified: boolean;
  university_id: number | null;
  university_name: string;
  university_verified: boolean;
  university_verification_status: string;
  status: 'online' | 'invisible' | 'away';
  /** Epoch milliseconds of the last heartbeat; without one for two minutes a user is offline. */
  seen_at: number;
  activity: Activity | null;
  friends: Set<number>;
  blocked: Set<number>;
  /** Private notes on other users. */
  notes: Map<number, string>;
  privacy: Privacy;
  /** The code that others redeem when this user invited them. */
  invite_code: string;
  invited_by: { user_id: number; at: number } | null;
  /** Changes of the energy points, the latest first. */
  ledger: { created_at: string; type: string; amount: number; description: string }[];
  /** Cents credited or debited outside orders and withdrawals; `availableBalance` has the whole wallet. */
  balance: number;
  /** Daily tasks done today whose reward is unclaimed. */
  tasks_done: Set<string>;
  /** Paid time left on the accelerator; -1 means unlimited. */
  accelerator_seconds: number;
  /** When the account is permanently deleted, unless its user signs in again. */
  deletion_at: number | null;
  /** Seconds that this user's access tokens live. */
  token_seconds: number;
}

export interface Role {
  id: string;
  name: string;
  color: string;
  description: string;
  permissions: number;
  position: number;
  is_default: boolean;
  mentionable: boolean;
  hoist: boolean;
}

export interface Member {
  user_id: number;
  /** The name in this guild; empty for the account's own. */
  nickname: string;
  role_ids: string[];
  joined_at: number;
  muted: boolean;
  deafened: boolean;
  merit_level: number;
}

export interface PermissionOverride {
  id: string;
  /** 0 a role, 1 a member. */
  target_type: number;
  target_id: string;
  allow: number;
  deny: number;
}

export interface Category {
  id: string;
  name: string;
  description: string;
  overrides: PermissionOverride[];
}

export interface VoiceMember {
  user_id: number;
  connected_at_ms: number;
  /** Epoch milliseconds of the last ping; a silent member is dropped. */
  pinged_at: number;
  self_mute: boolean;
  self_deaf: boolean;
  server_mute: boolean;
  server_deaf: boolean;
  /** The key of the picture that a seeded member shares as their screen. */
  shows?: string;
}

export interface Channel {
  id: string;
  category_id: string | null;
  name: string;
  /** 0 text, 1 voice, 2 announcement. */
  type: number;
  topic: string;
  max_users: number;
  audio_quality: number;
  password: string;
  /** Users who gave the right password. */
  verified: Set<number>;
  is_home: boolean;
  overrides: PermissionOverride[];
  voice: Map<number, VoiceMember>;
  snapshot_version: number;
  stage: { mode: 'free' | 'host'; mic_seat_user_ids: number[] };
}

export interface Guild {
  id: string;
  sid: string;
  sid_enabled: boolean;
  name: string;
  description: string;
  avatar: string;
  cover_image: string;
  discover_cover_image: string;
  home_cover_image: string;
  private: boolean;
  owner_id: number;
  guild_boost_points: number;
  game_id: number | null;
  is_official: boolean;
  university_id: number | null;
  allow_external_students: boolean;
  welcome_channel_id: string | null;
  created_at: number;
  /** The first one is the default role, which every member has. */
  roles: Role[];
  categories: Category[];
  channels: Channel[];
  members: Map<number, Member>;
  bans: Set<number>;
}

export interface Room {
  id: string;
  room_name: string;
  description: string;
  game_id: number;
  guild_id: string;
  tags: string[];
  max_players: number;
  owner_id: number;
  password: string;
  verified: Set<number>;
  /** The only users who may enter; if unset, the room is open to all. */
  invited?: number[];
  /** User ids in the order of arrival, with whether each is ready. */
  members: Map<number, boolean>;
  /** 0 recruiting, 1 playing. */
  status: number;
  created_at: number;
}

interface Game {
  id: number;
  name: string;
  slug: string;
  icon_url: string;
  cover_url: string;
  process_names: string[];
  min_players: number;
  max_players: number;
  sort_order: number;
  tags: string[];
}

interface FriendRequest {
  from: number;
  to: number;
  created_at: number;
}

interface StoredFile {
  type: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** The service's push events; the chat cloud turns them into messages and SDK events. */
interface Pushes {
  /** A custom message to a chat group: voice member snapshots to "gv_…", room events to "room_…". */
  'group-message': [{ group: string; data: Record<string, unknown> }];
  /** A notice of the account "administrator" to one user. */
  notice: [{ to: number; data: Record<string, unknown> }];
  /** A custom direct message that one user sends through the service, such as an invitation. */
  'direct-message': [{ from: number; to: number; data: Record<string, unknown> }];
  /** Requests that a user sent or received were added or settled. */
  'friend-requests': [{ users: number[] }];
  /** A user's name or picture changed. */
  profile: [{ user: User }];
  /** These users became friends, or no longer are. */
  friends: [{ users: number[] }];
  /** A guild's record, channels or members changed. */
  guild: [{ guild: Guild }];
  /** A channel manager recalls the message with this sequence number in the group. */
  recall: [{ group: string; sequence: number }];
}

/**
 * An injected fault for an operation's next `times` calls. By itself it makes the request hang; the fields below decide
 * what is answered instead.
 */
export interface Fault {
  method: string;
  path: string;
  times: number;
  /**
   * Carries the request out before its answer is lost. With a `delay` alone the real answer arrives late; a refusal is
   * answered as usual.
   */
  carriedOut?: boolean;
  /** Milliseconds before the response. */
  delay?: number;
  /** Sent instead of the real response: text as an HTML page, anything else as the payload. */
  answer?: unknown;
  /** An error with this status. With an `answer`, that is the whole body, like a gateway's own error. */
  status?: number;
  code?: number;
  message?: string;
}

export class World {
  readonly users = new Map<number, User>();
  readonly sessions = new Sessions(this.users);
  readonly guilds = new Map<string, Guild>();
  readonly rooms = new Map<string, Room>();
  readonly games: Game[] = [];
  readonly coaches: Coach[] = [];
  readonly orders: Order[] = [];
  /** The latest first, like the credit events and the bounties. */
  readonly withdrawals: Withdrawal[] = [];
  readonly creditEvents: CreditEvent[] = [];
  readonly bounties: Bounty[] = [];
  readonly friendRequests: FriendRequest[] = [];
  readonly catalogue = emptyCatalogue();
  /** Stored files by object key. */
  readonly files = new Map<string, StoredFile>();
  readonly faults: Fault[] = [];
  readonly push = new EventEmitter<Pushes>();
  /** Seeded users act on their own, for trying the application alone. Off in tests. */
  lively = false;
  /** The service's address, known once it listens. */
  url = '';
  private lastId = 100_000;

  /** A new unique id. */
  nextId(): number {
    return ++this.lastId;
  }

  private readonly timers: NodeJS.Timeout[] = [];

  /** Runs a task at an interval until the service closes. */
  every(milliseconds: number, task: () => void): void {
    this.timers.push(setInterval(task, milliseconds));
  }

  close(): void {
    for (const timer of this.timers) clearInterval(timer);
  }

  isOnline(user: User): boolean {
    return user.status !== 'invisible' && Date.now() - user.seen_at < 120_000;
  }
}
