/** The privacy settings (contact and activity visibility): one record, shared by the privacy and profile tabs. */
import { useQuery } from '@tanstack/react-query';
import { serialLane } from '../../kit/flow.ts';
import { answerOf } from '../../service/client.ts';
import {
  getApiUserSettingsPrivacy,
  type PrivacyRecord,
  putApiUserSettingsPrivacy,
} from '../../service/operations/user.ts';
import { queryClient } from '../../service/query-client.ts';
import { useUser } from '../../service/session/current-user.ts';

export interface PrivacySettings {
  showActivityStatus: boolean;
  allowDirectMessages: boolean;
  addFriendEveryone: boolean;
  addFriendFriendsOfFriends: boolean;
  addFriendChannelMembers: boolean;
}

export const DEFAULT_PRIVACY_SETTINGS: PrivacySettings = {
  showActivityStatus: true,
  allowDirectMessages: true,
  addFriendEveryone: true,
  addFriendFriendsOfFriends: false,
  addFriendChannelMembers: false,
};

/** A field that the response lacks keeps its last known value: the defaults would open what the user has closed. */
const fromPrivacySettingsResponse = (
  record: PrivacyRecord | null | undefined,
  known = DEFAULT_PRIVACY_SETTINGS,
): PrivacySettings => ({
  showActivityStatus: record?.show_activity_status ?? known.showActivityStatus,
  allowDirectMessages: record?.allow_direct_messages ?? known.allowDirectMessages,
  addFriendEveryone: record?.add_friend_everyone ?? known.addFriendEveryone,
  addFriendFriendsOfFriends: record?.add_friend_friends_of_friends ?? known.addFriendFriendsOfFriends,
  addFriendChannelMembers: record?.add_friend_channel_members ?? known.addFriendChannelMembers,
});

const toPrivacySettingsBody = (settings: PrivacySettings): Required<PrivacyRecord> => ({
  show_activity_status: settings.showActivityStatus,
  allow_direct_messages: settings.allowDirectMessages,
  add_friend_everyone: settings.addFriendEveryone,
  add_friend_friends_of_friends: settings.addFriendFriendsOfFriends,
  add_friend_channel_members: settings.addFriendChannelMembers,
});

/** The changes caused by toggling one switch: "everyone" and the two narrower options are mutually exclusive. */
export function switched(name: keyof PrivacySettings, on: boolean): Partial<PrivacySettings> {
  if (on && name === 'addFriendEveryone')
    return { addFriendEveryone: true, addFriendFriendsOfFriends: false, addFriendChannelMembers: false };
  const narrows = on && (name === 'addFriendFriendsOfFriends' || name === 'addFriendChannelMembers');
  return { [name]: on, ...(narrows && { addFriendEveryone: false }) };
}

const keyOf = (userId?: number) => ['user-privacy-settings', userId];
async function readPrivacySettings(userId?: number): Promise<PrivacySettings> {
  const record = await answerOf(getApiUserSettingsPrivacy());
  return fromPrivacySettingsResponse(record, queryClient.getQueryData<PrivacySettings>(keyOf(userId)));
}

const saves = serialLane();

/**
 * The service accepts only whole records, so the unchanged fields are fetched first. One save at a time, or the later
 * one would write back what the earlier one is changing.
 */
const savePrivacySettings = (userId: number | undefined, changes: Partial<PrivacySettings>): Promise<PrivacySettings> =>
  saves(async () => {
    const settings = { ...(await readPrivacySettings(userId)), ...changes };
    const saving = putApiUserSettingsPrivacy({ body: toPrivacySettingsBody(settings) });
    const answer = await answerOf(saving, '保存失败，请稍后重试');
    const saved = fromPrivacySettingsResponse(answer, settings);
    // A fetch in flight may return the older record.
    await queryClient.cancelQueries({ queryKey: keyOf(userId) });
    queryClient.setQueryData(keyOf(userId), saved);
    return saved;
  });

export function usePrivacySettings() {
  const userId = useUser().data?.id;
  const { data, isFetching, isError, refetch } = useQuery({
    queryKey: keyOf(userId),
    queryFn: () => readPrivacySettings(userId),
    enabled: userId !== undefined,
    meta: { silent: true },
  });
  const save = (changes: Partial<PrivacySettings>) => savePrivacySettings(userId, changes);
  return { settings: data, isFetching, isError, refetch, save };
}
