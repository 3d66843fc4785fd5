/** Administration. No screen of this client imports it. */
import { del, get, post, put } from '../../operation.ts';

export const getApiAdminAcceleratorActiveUsers = get()('/api/admin/accelerator-active-users');
export const getApiAdminAcceleratorLogs = get()('/api/admin/accelerator-logs');
export const getApiAdminAdSlots = get()('/api/admin/ad-slots');
export const postApiAdminAdSlots = post<unknown, unknown>()('/api/admin/ad-slots');
export const putApiAdminAdSlotsById = put<unknown, unknown>()('/api/admin/ad-slots/{id}');
export const deleteApiAdminAdSlotsById = del()('/api/admin/ad-slots/{id}');
export const getApiAdminAdSlotsByIdAds = get()('/api/admin/ad-slots/{id}/ads');
export const postApiAdminAdSlotsByIdAds = post<unknown, unknown>()('/api/admin/ad-slots/{id}/ads');
export const putApiAdminAdSlotsByIdAdsByAdId = put<unknown, unknown>()('/api/admin/ad-slots/{id}/ads/{ad_id}');
export const deleteApiAdminAdSlotsByIdAdsByAdId = del()('/api/admin/ad-slots/{id}/ads/{ad_id}');
export const getApiAdminBanners = get()('/api/admin/banners');
export const postApiAdminBanners = post<unknown, unknown>()('/api/admin/banners');
export const putApiAdminBannersId = put<unknown, unknown>()('/api/admin/banners/:id');
export const deleteApiAdminBannersId = del()('/api/admin/banners/:id');
export const getApiAdminBountyArbitrations = get()('/api/admin/bounty-arbitrations');
export const getApiAdminBountyArbitrationsById = get()('/api/admin/bounty-arbitrations/{id}');
export const postApiAdminBountyArbitrationsByIdDecision = post<unknown, unknown>()(
  '/api/admin/bounty-arbitrations/{id}/decision',
);
export const postApiAdminBountyArbitrationsByIdEvidence = post<unknown, unknown>()(
  '/api/admin/bounty-arbitrations/{id}/evidence',
);
export const getApiAdminCdkCampaigns = get()('/api/admin/cdk/campaigns');
export const postApiAdminCdkCampaigns = post<unknown, unknown>()('/api/admin/cdk/campaigns');
export const getApiAdminCdkCampaignsByIdCodes = get()('/api/admin/cdk/campaigns/{id}/codes');
export const postApiAdminCdkCampaignsByIdDisable = post()('/api/admin/cdk/campaigns/{id}/disable');
export const getApiAdminCdkCampaignsByIdExport = get()('/api/admin/cdk/campaigns/{id}/export');
export const getApiAdminClubsPending = get()('/api/admin/clubs/pending');
export const postApiAdminClubsReview = post<unknown, unknown>()('/api/admin/clubs/review');
export const postApiAdminCoachesApprove = post<unknown, unknown>()('/api/admin/coaches/approve');
export const getApiAdminCoachesPending = get()('/api/admin/coaches/pending');
export const getApiAdminConfigs = get()('/api/admin/configs');
export const putApiAdminConfigs = put<unknown, unknown>()('/api/admin/configs');
export const getApiAdminConfigsEffective = get()('/api/admin/configs/effective');
export const deleteApiAdminConfigsByKey = del()('/api/admin/configs/{key}');
export const getApiAdminDailyTaskEvents = get()('/api/admin/daily-task-events');
export const getApiAdminDailyTaskRecords = get()('/api/admin/daily-task-records');
export const getApiAdminDailyTasks = get()('/api/admin/daily-tasks');
export const postApiAdminDailyTasks = post<unknown, unknown>()('/api/admin/daily-tasks');
export const putApiAdminDailyTasksByCode = put<unknown, unknown>()('/api/admin/daily-tasks/{code}');
export const putApiAdminDailyTasksByCodeStatus = put<unknown, unknown>()('/api/admin/daily-tasks/{code}/status');
export const getApiAdminDashboard = get()('/api/admin/dashboard');
export const getApiAdminFeedbacks = get()('/api/admin/feedbacks');
export const putApiAdminFeedbacksByIdStatus = put<unknown, unknown>()('/api/admin/feedbacks/{id}/status');
export const getApiAdminGames = get()('/api/admin/games');
export const postApiAdminGames = post<unknown, unknown>()('/api/admin/games');
export const putApiAdminGamesById = put<unknown, unknown>()('/api/admin/games/{id}');
export const deleteApiAdminGamesById = del()('/api/admin/games/{id}');
export const getApiAdminGuildLevelBoosts = get()('/api/admin/guild-level-boosts');
export const getApiAdminGuildPermissions = get()('/api/admin/guild-permissions');
export const postApiAdminGuildPermissions = post<unknown, unknown>()('/api/admin/guild-permissions');
export const putApiAdminGuildPermissionsById = put<unknown, unknown>()('/api/admin/guild-permissions/{id}');
export const deleteApiAdminGuildPermissionsById = del()('/api/admin/guild-permissions/{id}');
export const getApiAdminGuilds = get()('/api/admin/guilds');
export const postApiAdminGuilds = post<unknown, unknown>()('/api/admin/guilds');
export const getApiAdminGuildsById = get()('/api/admin/guilds/{id}');
export const putApiAdminGuildsById = put<unknown, unknown>()('/api/admin/guilds/{id}');
export const deleteApiAdminGuildsById = del()('/api/admin/guilds/{id}');
export const getApiAdminGuildsByIdBans = get()('/api/admin/guilds/{id}/bans');
export const postApiAdminGuildsByIdBansByUid = post<unknown, unknown>()('/api/admin/guilds/{id}/bans/{uid}');
export const deleteApiAdminGuildsByIdBansByUid = del()('/api/admin/guilds/{id}/bans/{uid}');
export const getApiAdminGuildsByIdMembers = get()('/api/admin/guilds/{id}/members');
export const postApiAdminGuildsByIdMembersByUidKick = post()('/api/admin/guilds/{id}/members/{uid}/kick');
export const putApiAdminGuildsByIdMembersByUidRoles = put<unknown, unknown>()(
  '/api/admin/guilds/{id}/members/{uid}/roles',
);
export const putApiAdminGuildsByIdOfficial = put<unknown, unknown>()('/api/admin/guilds/{id}/official');
export const getApiAdminGuildsByIdRoles = get()('/api/admin/guilds/{id}/roles');
export const postApiAdminGuildsByIdRoles = post<unknown, unknown>()('/api/admin/guilds/{id}/roles');
export const putApiAdminGuildsByIdRolesByRid = put<unknown, unknown>()('/api/admin/guilds/{id}/roles/{rid}');
export const deleteApiAdminGuildsByIdRolesByRid = del()('/api/admin/guilds/{id}/roles/{rid}');
export const getApiAdminMembers = get()('/api/admin/members');
export const postApiAdminMembers = post<unknown, unknown>()('/api/admin/members');
export const getApiAdminMembersById = get()('/api/admin/members/{id}');
export const postApiAdminMembersByIdAccountAdjust = post<unknown, unknown>()('/api/admin/members/{id}/account-adjust');
export const postApiAdminMembersByIdBan = post<unknown, unknown>()('/api/admin/members/{id}/ban');
export const getApiAdminMembersByIdCredit = get()('/api/admin/members/{id}/credit');
export const postApiAdminMembersByIdCreditPenalties = post<unknown, unknown>()(
  '/api/admin/members/{id}/credit/penalties',
);
export const postApiAdminMembersByIdCreditReversals = post<unknown, unknown>()(
  '/api/admin/members/{id}/credit/reversals',
);
export const postApiAdminMembersByIdGift = post<unknown, unknown>()('/api/admin/members/{id}/gift');
export const postApiAdminMembersByIdUnban = post()('/api/admin/members/{id}/unban');
export const getApiAdminOrders = get()('/api/admin/orders');
export const postApiAdminOrdersByIdRefund = post<unknown, unknown>()('/api/admin/orders/{id}/refund');
export const getApiAdminPosts = get()('/api/admin/posts');
export const postApiAdminPosts = post<unknown, unknown>()('/api/admin/posts');
export const getApiAdminPostsById = get()('/api/admin/posts/{id}');
export const putApiAdminPostsById = put<unknown, unknown>()('/api/admin/posts/{id}');
export const deleteApiAdminPostsById = del()('/api/admin/posts/{id}');
export const putApiAdminPostsByIdStatus = put<unknown, unknown>()('/api/admin/posts/{id}/status');
export const getApiAdminRecordings = get()('/api/admin/recordings');
export const getApiAdminRecordingsById = get()('/api/admin/recordings/{id}');
export const deleteApiAdminRecordingsById = del()('/api/admin/recordings/{id}');
export const putApiAdminRecordingsByIdForceStop = put()('/api/admin/recordings/{id}/force-stop');
export const getApiAdminReleaseNotes = get()('/api/admin/release-notes');
export const postApiAdminReleaseNotes = post<unknown, unknown>()('/api/admin/release-notes');
export const putApiAdminReleaseNotesById = put<unknown, unknown>()('/api/admin/release-notes/{id}');
export const deleteApiAdminReleaseNotesById = del()('/api/admin/release-notes/{id}');
export const getApiAdminReports = get()('/api/admin/reports');
export const putApiAdminReportsByIdStatus = put<unknown, unknown>()('/api/admin/reports/{id}/status');
export const getApiAdminRooms = get()('/api/admin/rooms');
export const getApiAdminShopItems = get()('/api/admin/shop/items');
export const postApiAdminShopItems = post<unknown, unknown>()('/api/admin/shop/items');
export const putApiAdminShopItemsById = put<unknown, unknown>()('/api/admin/shop/items/{id}');
export const deleteApiAdminShopItemsById = del()('/api/admin/shop/items/{id}');
export const getApiAdminSystemMessages = get()('/api/admin/system-messages');
export const postApiAdminSystemMessages = post<unknown, unknown>()('/api/admin/system-messages');
export const putApiAdminSystemMessagesById = put<unknown, unknown>()('/api/admin/system-messages/{id}');
export const deleteApiAdminSystemMessagesById = del()('/api/admin/system-messages/{id}');
export const postApiAdminSystemMessagesByIdSend = post()('/api/admin/system-messages/{id}/send');
export const getApiAdminUniversities = get()('/api/admin/universities');
export const postApiAdminUniversities = post<unknown, unknown>()('/api/admin/universities');
export const getApiAdminUniversitiesApplications = get()('/api/admin/universities/applications');
export const postApiAdminUniversitiesApplicationsByIdApprove = post()(
  '/api/admin/universities/applications/{id}/approve',
);
export const postApiAdminUniversitiesApplicationsByIdReject = post<unknown, unknown>()(
  '/api/admin/universities/applications/{id}/reject',
);
export const getApiAdminUniversitiesVerifications = get()('/api/admin/universities/verifications');
export const postApiAdminUniversitiesVerificationsByIdApprove = post<unknown, unknown>()(
  '/api/admin/universities/verifications/{id}/approve',
);
export const postApiAdminUniversitiesVerificationsByIdReject = post<unknown, unknown>()(
  '/api/admin/universities/verifications/{id}/reject',
);
export const putApiAdminUniversitiesById = put<unknown, unknown>()('/api/admin/universities/{id}');
export const deleteApiAdminUniversitiesById = del()('/api/admin/universities/{id}');
export const postApiAdminUniversitiesByIdOpen = post()('/api/admin/universities/{id}/open');
export const getApiAdminWithdrawals = get()('/api/admin/withdrawals');
export const postApiAdminWithdrawalsByIdProcess = post<unknown, unknown>()('/api/admin/withdrawals/{id}/process');
