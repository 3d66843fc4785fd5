import type { ChannelCategory, GuildChannel, GuildMember, GuildRole, ListedGuild } from '../guild/guild.ts';
import type { GuildNotificationSettings } from '../guild/guild-notifications.ts';
import type { GuildPost, GuildPostBody, GuildPostComment, Likes } from '../guild/guild-posts.ts';
import type { NewScheduledTeam, ScheduledTeam, ScheduledTeamFilters } from '../guild/scheduled-team.ts';
import type { VoiceMember } from '../guild/voice-member.ts';
import { del, get, mutationOf, optionsOf, patch, post, put, queryKeyOf } from '../operation.ts';
import type { UserSummary } from '../people/friend.ts';

export interface NewGuild {
  name: string;
  description: string;
  type: 'public' | 'private';
  game_id?: number;
  avatar?: string;
}

export type NewChannel = Pick<GuildChannel, 'name' | 'type' | 'category_id' | 'audio_quality'>;
type Page<T> = { list: T[]; total: number };
type PageQuery = { page?: number; page_size?: number };
type Absent = null | undefined;
type LaunchedRoom = { id?: string; room_name?: string };

export const getApiGuilds = get<unknown[]>()('/api/guilds');
export const postApiGuilds = post<string | undefined, NewGuild>()('/api/guilds');
export const getApiGuildsDiscover = get<{ list?: ListedGuild[]; total?: number } | null>()('/api/guilds/discover');
export const getApiGuildsSidBySid = get()('/api/guilds/sid/{sid}');
export const getApiGuildsById = get()('/api/guilds/{id}');
export const putApiGuildsById = put<unknown, unknown>()('/api/guilds/{id}');
export const deleteApiGuildsById = del()('/api/guilds/{id}');
export const getApiGuildsByIdBans = get<Page<UserSummary> | Absent, PageQuery>()('/api/guilds/{id}/bans');
export const getApiGuildsByIdBansByUid = get()('/api/guilds/{id}/bans/{uid}');
export const putApiGuildsByIdBansByUid = put<unknown, unknown>()('/api/guilds/{id}/bans/{uid}');
export const deleteApiGuildsByIdBansByUid = del()('/api/guilds/{id}/bans/{uid}');
export const getApiGuildsByIdCategories = get()('/api/guilds/{id}/categories');
export const postApiGuildsByIdCategories = post<Partial<ChannelCategory> | Absent, unknown>()(
  '/api/guilds/{id}/categories',
);
export const putApiGuildsByIdCategoriesByCid = put<unknown, unknown>()('/api/guilds/{id}/categories/{cid}');
export const deleteApiGuildsByIdCategoriesByCid = del()('/api/guilds/{id}/categories/{cid}');
export const getApiGuildsByIdCategoriesByCidPermissions = get()('/api/guilds/{id}/categories/{cid}/permissions');
export const putApiGuildsByIdCategoriesByCidPermissions = put<unknown, unknown>()(
  '/api/guilds/{id}/categories/{cid}/permissions',
);
export const deleteApiGuildsByIdCategoriesByCidPermissionsByOid = del()(
  '/api/guilds/{id}/categories/{cid}/permissions/{oid}',
);
export const getApiGuildsByIdChannels = get()('/api/guilds/{id}/channels');
export const postApiGuildsByIdChannels = post<Partial<GuildChannel> | Absent, NewChannel>()(
  '/api/guilds/{id}/channels',
);
export const putApiGuildsByIdChannelsByCid = put<unknown, unknown>()('/api/guilds/{id}/channels/{cid}');
export const deleteApiGuildsByIdChannelsByCid = del()('/api/guilds/{id}/channels/{cid}');
export const postApiGuildsByIdChannelsByCidClone = post<Partial<GuildChannel> | Absent, unknown>()(
  '/api/guilds/{id}/channels/{cid}/clone',
);
export const postApiGuildsByIdChannelsByCidMessagesRecall = post<unknown, { msg_seq: number }>()(
  '/api/guilds/{id}/channels/{cid}/messages/recall',
);
export const getApiGuildsByIdChannelsByCidPermissions = get()('/api/guilds/{id}/channels/{cid}/permissions');
export const putApiGuildsByIdChannelsByCidPermissions = put<unknown, unknown>()(
  '/api/guilds/{id}/channels/{cid}/permissions',
);
export const deleteApiGuildsByIdChannelsByCidPermissionsByOid = del()(
  '/api/guilds/{id}/channels/{cid}/permissions/{oid}',
);
export const postApiGuildsByIdChannelsByCidVerify = post<unknown, { password: string }>()(
  '/api/guilds/{id}/channels/{cid}/verify',
);
export const getApiGuildsByIdChannelsByCidVoice = get<VoiceMember[] | null>()('/api/guilds/{id}/channels/{cid}/voice');
export const postApiGuildsByIdChannelsByCidVoiceJoin = post<unknown, { password: string } | undefined>()(
  '/api/guilds/{id}/channels/{cid}/voice/join',
);
export const postApiGuildsByIdChannelsByCidVoiceLeave = post()('/api/guilds/{id}/channels/{cid}/voice/leave');
export const getApiGuildsByIdChannelsByCidVoiceStage = get()('/api/guilds/{id}/channels/{cid}/voice/stage');
export const patchApiGuildsByIdChannelsByCidVoiceStageMode = patch<unknown, unknown>()(
  '/api/guilds/{id}/channels/{cid}/voice/stage/mode',
);
export const patchApiGuildsByIdChannelsByCidVoiceStageSeat = patch<unknown, unknown>()(
  '/api/guilds/{id}/channels/{cid}/voice/stage/seat',
);
export const patchApiGuildsByIdChannelsByCidVoiceByUid = patch<unknown, unknown>()(
  '/api/guilds/{id}/channels/{cid}/voice/{uid}',
);
export const postApiGuildsByIdJoin = post()('/api/guilds/{id}/join');
export const postApiGuildsByIdLeave = post()('/api/guilds/{id}/leave');
export const postApiGuildsByIdLevelBoost = post<{ guild_boost_points?: number } | Absent, { points: number }>()(
  '/api/guilds/{id}/level/boost',
);
export const postApiGuildsByIdLevelBoostMutation = mutationOf(postApiGuildsByIdLevelBoost);
export const getApiGuildsByIdMembers = get<Page<GuildMember> | Absent, PageQuery>()('/api/guilds/{id}/members');
export const getApiGuildsByIdMembersCheck = get<{ is_member?: boolean; nickname?: string } | Absent>()(
  '/api/guilds/{id}/members/check',
);
export const getApiGuildsByIdMembersCheckOptions = optionsOf(getApiGuildsByIdMembersCheck);
export const getApiGuildsByIdMembersCheckQueryKey = queryKeyOf(getApiGuildsByIdMembersCheck);
export const putApiGuildsByIdMembersByUid = put<unknown, unknown>()('/api/guilds/{id}/members/{uid}');
export const deleteApiGuildsByIdMembersByUid = del()('/api/guilds/{id}/members/{uid}');
export const patchApiGuildsByIdMembersByUidMute = patch<unknown, unknown>()('/api/guilds/{id}/members/{uid}/mute');
export const putApiGuildsByIdMembersByUidRoles = put<unknown, { role_ids: string[] }>()(
  '/api/guilds/{id}/members/{uid}/roles',
);
export const getApiGuildsByIdNotificationSettings = get<GuildNotificationSettings | Absent>()(
  '/api/guilds/{id}/notification-settings',
);
export const putApiGuildsByIdNotificationSettings = put<
  GuildNotificationSettings | Absent,
  Omit<GuildNotificationSettings, 'guild_id'>
>()('/api/guilds/{id}/notification-settings');
export const getApiGuildsByIdPosts = get<GuildPost[] | Absent>()('/api/guilds/{id}/posts');
export const postApiGuildsByIdPosts = post<GuildPost | Absent, GuildPostBody>()('/api/guilds/{id}/posts');
export const getApiGuildsByIdPostsManage = get<GuildPost[] | Absent>()('/api/guilds/{id}/posts/manage');
export const putApiGuildsByIdPostsByPostId = put<GuildPost | Absent, GuildPostBody>()(
  '/api/guilds/{id}/posts/{post_id}',
);
export const deleteApiGuildsByIdPostsByPostId = del()('/api/guilds/{id}/posts/{post_id}');
export const getApiGuildsByIdPostsByPostIdComments = get<(Likes & { comments: GuildPostComment[] }) | Absent>()(
  '/api/guilds/{id}/posts/{post_id}/comments',
);
export const postApiGuildsByIdPostsByPostIdComments = post<GuildPostComment | Absent, { content: string }>()(
  '/api/guilds/{id}/posts/{post_id}/comments',
);
export const putApiGuildsByIdPostsByPostIdCommentsByCommentIdLike = put<Likes | Absent, { liked: boolean }>()(
  '/api/guilds/{id}/posts/{post_id}/comments/{comment_id}/like',
);
export const putApiGuildsByIdPostsByPostIdLike = put<Likes | Absent, { liked: boolean }>()(
  '/api/guilds/{id}/posts/{post_id}/like',
);
export const putApiGuildsByIdPostsByPostIdStatus = put<unknown, { status: number }>()(
  '/api/guilds/{id}/posts/{post_id}/status',
);
export const getApiGuildsByIdRoles = get<GuildRole[] | Absent>()('/api/guilds/{id}/roles');
export const postApiGuildsByIdRoles = post<unknown, unknown>()('/api/guilds/{id}/roles');
export const putApiGuildsByIdRolesByRid = put<unknown, unknown>()('/api/guilds/{id}/roles/{rid}');
export const deleteApiGuildsByIdRolesByRid = del()('/api/guilds/{id}/roles/{rid}');
export const getApiGuildsByIdScheduledTeams = get<ScheduledTeam[] | Absent, ScheduledTeamFilters>()(
  '/api/guilds/{id}/scheduled-teams',
);
export const postApiGuildsByIdScheduledTeams = post<ScheduledTeam | Absent, NewScheduledTeam>()(
  '/api/guilds/{id}/scheduled-teams',
);
export const getApiGuildsByIdScheduledTeamsByTeamId = get<ScheduledTeam | Absent>()(
  '/api/guilds/{id}/scheduled-teams/{team_id}',
);
export const postApiGuildsByIdScheduledTeamsByTeamIdCancel = post()(
  '/api/guilds/{id}/scheduled-teams/{team_id}/cancel',
);
export const postApiGuildsByIdScheduledTeamsByTeamIdEnter = post<LaunchedRoom | Absent>()(
  '/api/guilds/{id}/scheduled-teams/{team_id}/enter',
);
export const postApiGuildsByIdScheduledTeamsByTeamIdFinish = post()(
  '/api/guilds/{id}/scheduled-teams/{team_id}/finish',
);
export const postApiGuildsByIdScheduledTeamsByTeamIdJoin = post()('/api/guilds/{id}/scheduled-teams/{team_id}/join');
export const deleteApiGuildsByIdScheduledTeamsByTeamIdJoin = del()('/api/guilds/{id}/scheduled-teams/{team_id}/join');
export const postApiGuildsByIdScheduledTeamsByTeamIdStart = post<LaunchedRoom | Absent>()(
  '/api/guilds/{id}/scheduled-teams/{team_id}/start',
);
export const postApiGuildsByIdTransfer = post<unknown, unknown>()('/api/guilds/{id}/transfer');
export const postApiGuildsByIdVoicePing = post()('/api/guilds/{id}/voice/ping');
export const patchApiGuildsByIdVoiceState = patch<unknown, { self_mute: boolean; self_deaf: boolean }>()(
  '/api/guilds/{id}/voice/state',
);
