// The chat SDK as the pages use it: the calls, events and constants that we rely on, and the one place that loads it.
import type TencentCloudChat from '@tencentcloud/lite-chat/professional';
import type { ChatSDK, Conversation, FriendApplication, Message, Profile } from '@tencentcloud/lite-chat/professional';

export type { Conversation, FriendApplication, Profile };

/** A message as the SDK delivers it, in history, events and responses alike. */
export type IMMessage = Message & { fromAccount?: string };

type Constants<T> = { [K in keyof T]?: `${T[K] & (string | number)}` };

const types = {
  MSG_TEXT: 'TIMTextElem',
  MSG_IMAGE: 'TIMImageElem',
  MSG_FILE: 'TIMFileElem',
  MSG_CUSTOM: 'TIMCustomElem',
  MSG_GRP_TIP: 'TIMGroupTipElem',
  MSG_GRP_SYS_NOTICE: 'TIMGroupSystemNoticeElem',
  MSG_REMIND_ACPT_AND_NOTE: 'AcceptAndNotify',
  MSG_REMIND_ACPT_NOT_NOTE: 'AcceptNotNotify',
  CONV_C2C: 'C2C',
  CONV_GROUP: 'GROUP',
  GRP_MEETING: 'ChatRoom',
  JOIN_OPTIONS_FREE_ACCESS: 'FreeAccess',
  KICKED_OUT_USERSIG_EXPIRED: 'userSigExpired',
  SNS_APPLICATION_SENT_TO_ME: 'Pendency_Type_ComeIn',
  SNS_APPLICATION_AGREE_AND_ADD: 'Response_Action_AgreeAndAdd',
  SNS_DELETE_TYPE_BOTH: 'Delete_Type_Both',
} as const satisfies Constants<typeof TencentCloudChat.TYPES>;

/** The SDK's constants, available without loading it: `message.type === TYPES.MSG_TEXT`. */
export const TYPES = types as unknown as Pick<typeof TencentCloudChat.TYPES, keyof typeof types>;

export const EVENTS = {
  SDK_READY: 'sdkStateReady',
  SDK_NOT_READY: 'sdkStateNotReady',
  KICKED_OUT: 'kickedOut',
  NET_STATE_CHANGE: 'netStateChange',
  MESSAGE_RECEIVED: 'onMessageReceived',
  MESSAGE_REVOKED: 'onMessageRevoked',
  CONVERSATION_LIST_UPDATED: 'onConversationListUpdated',
  CONVERSATION_GROUP_LIST_UPDATED: 'onConversationGroupListUpdated',
  CONVERSATION_IN_GROUP_UPDATED: 'onConversationInGroupUpdated',
  TOTAL_UNREAD_MESSAGE_COUNT_UPDATED: 'onTotalUnreadMessageCountUpdated',
  PROFILE_UPDATED: 'onProfileUpdated',
  BLACKLIST_UPDATED: 'blacklistUpdated',
  FRIEND_LIST_UPDATED: 'onFriendListUpdated',
  FRIEND_APPLICATION_LIST_UPDATED: 'onFriendApplicationListUpdated',
} as const satisfies Constants<typeof TencentCloudChat.EVENT>;

export type IMEvent = keyof typeof EVENTS;

/** Event payloads; events that aren't listed only signal a change. */
interface EventData {
  KICKED_OUT: { type?: string };
  /** One of `NET_STATE`, or 0. */
  NET_STATE_CHANGE: { code: number };
  MESSAGE_RECEIVED: IMMessage[];
  MESSAGE_REVOKED: IMMessage[];
  TOTAL_UNREAD_MESSAGE_COUNT_UPDATED: number;
  PROFILE_UPDATED: Profile[];
}
export type IMEventData<E extends IMEvent> = E extends keyof EventData ? EventData[E] : unknown;

/** The `data` of the responses, which the SDK declares as `any`. */
export interface ChatAnswers {
  createGroup: unknown;
  joinGroup: { status: string };
  sendMessage: { message: IMMessage };
  deleteMessage: unknown;
  getMessageList: { messageList: IMMessage[]; isCompleted: boolean; nextReqMessageID: string };
  getMessageListHopping: { messageList: IMMessage[] };
  setMessageRead: unknown;
  setMessageRemindType: unknown;
  searchCloudMessages: {
    searchResultList: { conversationID: string; messageCount: number; messageList: IMMessage[] }[];
  };
  getConversationList: { conversationList: Conversation[] };
  getConversationProfile: { conversation: Conversation };
  deleteConversation: unknown;
  getUserProfile: Profile[];
  getFriendApplicationList: { friendApplicationList: FriendApplication[]; unreadCount: number };
  acceptFriendApplication: unknown;
  refuseFriendApplication: unknown;
  deleteFriend: { failureUserIDList?: { userID: string; code: number }[] };
}
type Created = 'createTextMessage' | 'createImageMessage' | 'createFileMessage';

/**
 * A signed-in chat client. While signed out, most calls throw synchronously instead of rejecting, so call them inside
 * `async` functions. Events come through `onIMEvent`, which outlives the client.
 */
export type ChatClient = {
  [K in keyof ChatAnswers]: (...options: Parameters<ChatSDK[K]>) => Promise<{ data: ChatAnswers[K] }>;
} & { [K in Created]: (...options: Parameters<ChatSDK[K]>) => IMMessage } & {
  getLoginUser(): string;
  getTotalUnreadMessageCount(): number;
};

/** The client, plus the methods reserved for the session. */
export type ChatInstance = ChatClient &
  Pick<ChatSDK, 'login' | 'logout' | 'destroy' | 'isReady' | 'setLogLevel'> & {
    on(event: string, handler: (event: { data: unknown }) => void): void;
    off(event: string, handler: (event: { data: unknown }) => void): void;
  };

export interface ChatLibrary {
  create(options: { SDKAppID: number }): ChatInstance;
}

/** The default edition declares the friend calls too, but only this edition implements them. */
export async function loadChat(): Promise<ChatLibrary> {
  const { default: library } = await import('@tencentcloud/lite-chat/professional');
  return library as unknown as ChatLibrary;
}

export const NET_STATE = { connecting: 1, connected: 2, disconnected: 3 } as const;

export function readEventData<E extends IMEvent>(event: E, data: unknown): IMEventData<E> {
  if (event !== 'NET_STATE_CHANGE') return data as IMEventData<E>;
  const { state } = (data ?? {}) as { state?: keyof typeof NET_STATE };
  return { code: (state && NET_STATE[state]) ?? 0 } as IMEventData<E>;
}

/** The SDK's error code, from the error itself or its `data`. */
export function imErrorCode(error: unknown): number | undefined {
  const { code, data } = (error ?? {}) as { code?: number; data?: { code?: number } };
  return data?.code ?? code;
}
