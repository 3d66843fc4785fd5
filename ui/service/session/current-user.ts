/** The signed-in user, as all screens of a window share it. */
import { useQuery } from '@tanstack/react-query';
import { getApiUserInfoOptions, getApiUserInfoQueryKey } from '../operations/user.ts';
import { queryClient } from '../query-client.ts';

export interface CurrentUser {
  id: number;
  /** The public number; older accounts have none and show `id`. */
  uid?: number | string;
  nickname: string;
  avatar?: string;
  cover?: string;
  bio?: string;
  /** Anything but "male" and "female" is unknown. */
  gender?: string;
  phone?: string;
  has_password?: boolean;
  /** Undefined when unknown. */
  wechat_bound?: boolean;
  real_name_verified?: boolean;
  university_id?: number;
  university_name?: string;
  university_verified?: boolean;
  university_verification_status?: string;
  points?: number;
}

export const currentUserQuery = { ...getApiUserInfoOptions(), staleTime: 300_000 };

/** `const { data: user } = useUser();` */
export const useUser = () => useQuery({ ...currentUserQuery, select: (answer) => answer.data });

export const setUser = (user: CurrentUser) =>
  queryClient.setQueryData(getApiUserInfoQueryKey(), { code: 0, data: user });
const invalidateUser = () => queryClient.invalidateQueries({ queryKey: getApiUserInfoQueryKey() });

/** For screens that change the user: `const { invalidateUser } = useUserActions();` */
export const useUserActions = () => ({ setUser, invalidateUser });
