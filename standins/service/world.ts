// The state that all groups of operations share. Records carry the names that the service's answers use.
import { EventEmitter } from 'node:events';
import { Sessions } from './sessions.ts';

export interface Activity {
  type: string;
  name: string;
  detail?: string;
  icon?: string;
}

export interface User {
  id: number;
  /** The public number that people search for. */
  uid: number;
  nickname: string;
  avatar: string;
  cover: string;
  bio: string;
  gender: 'male' | 'female' | 'unknown';
  ip_location: string;
  phone: string;
  password: string;
  wechat_bound: boolean;
  real_name_verified: boolean;
  university_id: number | null;
  university_verified: boolean;
  university_verification_status: string;
  status: 'online' | 'invisible' | 'away';
  /** Epoch milliseconds of the last heartbeat; without one for two minutes a user is offline. */
  seen_at: number;
  activity: Activity | null;
  /** Friends with the remark that this user gave them. */
  friends: Map<number, string>;
  blocked: Set<number>;
  notes: Map<number, string>;
  /** Seconds that this user's access tokens live. */
  token_seconds: number;
}

export interface Role {
  id: string;
  name: string;
  color: string;
  permissions: number;
  position: number;
}

export interface Member {
  user_id: number;
  nickname: string;
  role_ids: string[];
  joined_at: number;
  /** Epoch milliseconds until which the member may not write; 0 when free to. */
  muted_until: number;
}

export interface Override {
  id: string;
  target_type: 'role' | 'member';
  target_id: string;
  allow: number;
  deny: number;
}

export interface Category {
  id: string;
  name: string;
  description: string;
  overrides: Override[];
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
  overrides: Override[];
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
  /** The first one is "@everyone", which every member has. */
  roles: Role[];
  categories: Category[];
  channels: Channel[];
  members: Map<number, Member>;
  bans: Map<number, { reason: string; created_at: number; operator_id: number }>;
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
  /** User ids in the order of arrival, with whether each is ready. */
  members: Map<number, boolean>;
  /** 0 recruiting, 1 playing. */
  status: number;
  created_at: number;
}

export interface Game {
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

export interface FriendRequest {
  from: number;
  to: number;
  created_at: number;
}

export interface StoredFile {
  type: string;
  bytes: Uint8Array<ArrayBuffer>;
}

/** What the service tells people without being asked; the chat cloud turns it into messages and events. */
export interface Pushes {
  /** A custom message to a chat group: voice member snapshots to "gv_…", room events to "room_…". */
  'group-message': [{ group: string; data: Record<string, unknown> }];
  /** A notice of the account "administrator" to one user. */
  notice: [{ to: number; data: Record<string, unknown> }];
  /** A direct message that one user sends through the service. */
  'direct-message': [{ from: number; to: number; text: string }];
  /** Requests that a user sent or received were added or settled. */
  'friend-requests': [{ users: number[] }];
  /** These users became friends, or no longer are. */
  friends: [{ users: number[] }];
  /** A guild's record, channels or members changed. */
  guild: [{ guild: Guild }];
  /** A message was recalled by someone who manages the channel. */
  recall: [{ group: string; body: Record<string, unknown> }];
}

/** What a scenario lets an operation do instead of answering, the next `times` it is called. */
export interface Fault {
  method: string;
  path: string;
  times: number;
  /** Without a status the request hangs. */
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
  readonly friendRequests: FriendRequest[] = [];
  /** Stored files by object key. */
  readonly files = new Map<string, StoredFile>();
  readonly faults: Fault[] = [];
  readonly push = new EventEmitter<Pushes>();
  private lastId = 100_000;

  /** A number that no record of this world has yet. */
  nextId(): number {
    return ++this.lastId;
  }

  isOnline(user: User): boolean {
    return user.status !== 'invisible' && Date.now() - user.seen_at < 120_000;
  }
}
