// The chat cloud, in the process of the service: one WebSocket for each window that is signed in.
import type { WebSocket } from 'ws';
import {
  type ChatAnswers,
  type ChatClient,
  EVENTS,
  type FriendApplication,
  type IMEvent,
  type IMMessage,
  type Profile,
  TYPES,
} from '../../ui/messaging/session/sdk.ts';
import { group, Refusal } from '../service/api.ts';
import { text } from '../service/fields.ts';
import { directMessageRefusal, settleRequest, unfriend } from '../service/rules/friends.ts';
import { userAt, userKnownAs } from '../service/rules/people.ts';
import { readToken } from '../service/tokens.ts';
import type { User, World } from '../service/world.ts';
import { ChatRefusal, Cloud, type Log } from './cloud.ts';
import { seedConversations } from './seed.ts';

const SYSTEM = 'administrator';

type Operations = {
  [K in keyof ChatAnswers]: (user: User, ...options: Parameters<ChatClient[K]>) => ChatAnswers[K];
};

/** A request from a window; the response carries the same id. */
interface Call {
  id: number;
  operation: string;
  options: unknown[];
}

export interface Login {
  userID: string;
  userSig: string;
  /** The last message that the window received, sent when it reconnects. */
  after?: number;
}

export interface SignedIn {
  profile: Profile;
  unread: number;
  missed: IMMessage[];
  order: number;
}

export default group((api, world, sockets) => {
  const cloud = new Cloud(world);
  seedConversations(cloud, world);
  const windows = new Map<WebSocket, User>();

  const tell = (user: string, event: IMEvent, data?: unknown, except?: WebSocket) => {
    for (const [socket, { id }] of windows) {
      if (String(id) !== user || socket === except) continue;
      socket.send(JSON.stringify({ event: EVENTS[event], data, order: cloud.order }));
    }
  };
  const tellCounts = (user: string) => {
    tell(user, 'CONVERSATION_LIST_UPDATED');
    tell(user, 'TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', cloud.unread(user));
  };

  /** Posts a message and delivers it to all of the members' windows except the sending one. */
  const deliver = (log: Log, from: string, content: Parameters<Cloud['post']>[2], sender?: WebSocket) => {
    const entry = cloud.post(log, from, content);
    const online = new Set([...windows.values()].map(({ id }) => String(id)).filter((id) => log.members.has(id)));
    for (const user of online) {
      if (log.isGroup && user !== from) log.live.set(user, (log.live.get(user) ?? 0) + 1);
      tell(user, 'MESSAGE_RECEIVED', [cloud.message(user, log, entry)], sender);
      tellCounts(user);
    }
    return entry;
  };
  const custom = (data: unknown) => ({ type: TYPES.MSG_CUSTOM, payload: { data: JSON.stringify(data) } });

  const applicationsOf = ({ id }: User) => {
    const friendApplicationList = world.friendRequests
      .filter(({ from, to }) => from === id || to === id)
      .map(({ from, to, created_at }) => {
        const received = to === id;
        const type = received ? TYPES.SNS_APPLICATION_SENT_TO_ME : 'Pendency_Type_SendOut';
        return { ...cloud.profile(String(received ? from : to)), time: Math.floor(created_at / 1000), type };
      }) as unknown as FriendApplication[];
    const received = friendApplicationList.filter(({ type }) => type === TYPES.SNS_APPLICATION_SENT_TO_ME);
    return { friendApplicationList, unreadCount: received.length };
  };
  const settle = (world: World, user: User, userID: string, accept: boolean) => {
    if (!settleRequest(world, user, userAt(world, userID), accept)) throw new ChatRefusal(30614, '好友申请不存在');
  };

  const operations = (sender: WebSocket): Operations => ({
    joinGroup({ id }, { groupID }) {
      const found = cloud.group(groupID);
      if (!found) throw new ChatRefusal(10010, '群组不存在');
      if (found.members.has(String(id))) return { status: 'AlreadyInGroup' };
      found.members.add(String(id));
      return { status: 'JoinedSuccess' };
    },
    createGroup({ id }, { groupID = `group_${world.nextId()}`, name }) {
      if (cloud.group(groupID)) throw new ChatRefusal(10021, '群组 ID 已被使用');
      const created = { businessID: 'group_create', content: 'Create Group', cmd: 0, opUser: String(id), version: 4 };
      deliver(cloud.addGroup(groupID, name, [String(id)]), String(id), custom(created), sender);
      return { group: { groupID, name } };
    },

    sendMessage(user, message) {
      const from = String(user.id);
      const direct = message.conversationType === TYPES.CONV_C2C;
      if (direct) {
        const to = world.users.get(Number(message.to));
        if (!to) throw new ChatRefusal(20003, '用户不存在');
        const refusal = directMessageRefusal(user, to);
        if (refusal) throw new ChatRefusal(20007, refusal);
      }
      const log = cloud.logOf(from, (direct ? 'C2C' : 'GROUP') + message.to);
      const { ID, type, payload, cloudCustomData } = message;
      return { message: cloud.message(from, log, deliver(log, from, { ID, type, payload, cloudCustomData }, sender)) };
    },
    deleteMessage({ id }, messages) {
      for (const { conversationID, ID } of messages) {
        const entries = cloud.logOf(String(id), conversationID).entries;
        entries.find((entry) => entry.ID === ID)?.deletedFor.add(String(id));
      }
      tellCounts(String(id));
    },
    getMessageList({ id }, { conversationID, nextReqMessageID }) {
      return cloud.history(String(id), cloud.logOf(String(id), conversationID), nextReqMessageID);
    },
    getMessageListHopping: ({ id }, { conversationID }) =>
      cloud.history(String(id), cloud.logOf(String(id), conversationID)),
    setMessageRead({ id }, { conversationID }) {
      cloud.markRead(String(id), cloud.logOf(String(id), conversationID));
      tellCounts(String(id));
    },
    searchCloudMessages: ({ id }, { keywordList = [], count = 20 }) => ({
      searchResultList: cloud.search(String(id), keywordList, count),
    }),

    getConversationList: ({ id }) => ({ conversationList: cloud.conversations(String(id)) }),
    getConversationProfile({ id }, conversationID) {
      const log = cloud.logOf(String(id), conversationID);
      log.listed.add(String(id));
      tellCounts(String(id));
      return { conversation: cloud.conversation(String(id), log) };
    },
    deleteConversation({ id }, options) {
      const ids = typeof options === 'string' ? [options] : options.conversationIDList;
      for (const conversationID of ids) {
        const log = cloud.logOf(String(id), conversationID);
        log.listed.delete(String(id));
        log.cleared.set(String(id), log.entries.at(-1)?.sequence ?? 0);
      }
      tellCounts(String(id));
    },
    setMessageRemindType({ id }, { groupID = '', messageRemindType }) {
      const { quiet } = cloud.logOf(String(id), `GROUP${groupID}`);
      if (messageRemindType === TYPES.MSG_REMIND_ACPT_AND_NOTE) quiet.delete(String(id));
      else quiet.add(String(id));
      tellCounts(String(id));
    },

    getUserProfile: (_, { userIDList }) => userIDList.map((id) => cloud.profile(id)),
    getFriendApplicationList: applicationsOf,
    acceptFriendApplication: (user, { userID }) => settle(world, user, userID, true),
    refuseFriendApplication: (user, { userID }) => settle(world, user, userID, false),
    deleteFriend(user, { userIDList }) {
      const strangers = userIDList.filter((id) => !user.friends.has(Number(id)));
      for (const id of userIDList) if (!strangers.includes(id)) unfriend(world, user, userAt(world, id));
      return { failureUserIDList: strangers.map((userID) => ({ userID, code: 2700 })) };
    },
  });

  function signIn(socket: WebSocket, { userID, userSig, after }: Login): SignedIn {
    const claims = readToken(userSig);
    const user = world.users.get(claims?.user_id ?? 0);
    if (!user || claims?.use !== 'signature' || claims.expired) throw new ChatRefusal(70001, 'UserSig 已过期');
    if (String(user.id) !== userID) throw new ChatRefusal(70013, 'UserSig 与用户不符');
    const isFresh = after === undefined && ![...windows.values()].includes(user);
    if (isFresh) for (const log of cloud.logsOf(userID)) log.live.delete(userID);
    windows.set(socket, user);
    return {
      profile: cloud.profile(userID),
      unread: cloud.unread(userID),
      missed: after === undefined ? [] : cloud.since(userID, after),
      order: cloud.order,
    };
  }

  sockets.on('/chat', (socket) => {
    const known = operations(socket);
    socket.on('close', () => windows.delete(socket));
    socket.on('message', (frame) => {
      const { id, operation, options } = JSON.parse(String(frame)) as Call;
      const answer = () => {
        if (operation === 'login') return signIn(socket, options[0] as Login);
        const user = windows.get(socket);
        if (!user) throw new ChatRefusal(2024, '未登录');
        return (known[operation as keyof Operations] as (user: User, ...options: unknown[]) => unknown)(
          user,
          ...options,
        );
      };
      try {
        const data = answer() ?? {};
        socket.send(JSON.stringify({ id, data }));
      } catch (error) {
        const { code = 10002, message } = error as { code?: number; message: string };
        socket.send(JSON.stringify({ id, code, message }));
      }
    });
  });

  world.push.on('group-message', ({ group, data }) => {
    const log = cloud.group(group);
    if (log) deliver(log, SYSTEM, custom(data));
  });
  world.push.on('notice', ({ to, data }) => deliver(cloud.direct(SYSTEM, String(to)), SYSTEM, custom(data)));
  world.push.on('direct-message', ({ from, to, data }) => {
    deliver(cloud.direct(String(from), String(to)), String(from), custom(data));
  });
  world.push.on('recall', ({ group, sequence }) => {
    const log = cloud.group(group);
    const entry = log?.entries.find((one) => one.sequence === sequence);
    if (!log || !entry) return;
    entry.isRevoked = true;
    for (const user of log.members) tell(user, 'MESSAGE_REVOKED', [cloud.message(user, log, entry)]);
  });
  world.push.on('profile', ({ user }) => {
    for (const id of [user.id, ...user.friends]) tell(String(id), 'PROFILE_UPDATED', [cloud.profile(String(user.id))]);
  });
  world.push.on('friends', ({ users }) => {
    for (const user of users) tell(String(user), 'FRIEND_LIST_UPDATED');
  });
  world.push.on('friend-requests', ({ users }) => {
    for (const id of users) tell(String(id), 'FRIEND_APPLICATION_LIST_UPDATED', applicationsOf(userAt(world, id)));
  });
  world.push.on('guild', ({ guild }) => {
    for (const { id } of guild.channels) {
      const members = cloud.group(`ch_${id}`)?.members ?? new Set();
      for (const user of members) if (!guild.members.has(Number(user))) members.delete(user);
    }
  });

  /** `{ who, group, text }`: a user, named by id or nickname, says something in a group: "ch_12", or a room's id. */
  api.open.post('/standin/say', ({ body }) => {
    const [from, groupId] = [String(userKnownAs(world, body.who).id), text(body.group)];
    if (!groupId) throw new Refusal('缺少群组');
    const log = cloud.group(groupId) ?? cloud.addGroup(groupId, groupId);
    log.members.add(from);
    return { sequence: deliver(log, from, { type: TYPES.MSG_TEXT, payload: { text: text(body.text) } }).sequence };
  });

  /** `{ user_id, type }`: the cloud ends that user's sessions: "multipleAccount", "userSigExpired" and the like. */
  api.open.post('/standin/kicks', ({ body }) => {
    const user = userAt(world, body.user_id);
    const type = text(body.type);
    if (!type) throw new Refusal('缺少原因');
    tell(String(user.id), 'KICKED_OUT', { type });
  });
});
