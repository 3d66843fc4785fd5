import type { GuildInviteLink, InviteCreateBody } from '../guild/guild-invite.ts';
import { del, get, mutationOf, optionsOf, post, queryKeyOf } from '../operation.ts';

export const postApiGuildInviteLinks = post<{ invite_link?: string } | null, InviteCreateBody>()(
  '/api/guild-invite-links',
);
export const postApiGuildInviteLinksMutation = mutationOf(postApiGuildInviteLinks);
export const getApiGuildInviteLinksByCode = get<GuildInviteLink>()('/api/guild-invite-links/{code}', { open: true });
export const getApiGuildInviteLinksByCodeQueryKey = queryKeyOf(getApiGuildInviteLinksByCode);
export const getApiGuildInviteLinksByCodeOptions = optionsOf(getApiGuildInviteLinksByCode);
export const deleteApiGuildInviteLinksByCode = del()('/api/guild-invite-links/{code}');
export const postApiGuildInviteLinksByCodeAccept = post()('/api/guild-invite-links/{code}/accept');
