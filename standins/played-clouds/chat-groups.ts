// The chat cloud's groups: who has joined them, and what was said.
import { type Body, type ChatAnswer, type Push, sentBy } from './chat-protocol.ts';

interface Group {
  members: Set<string>;
  messages: Body[];
}

const refused = (ErrorCode: number) => ({ ErrorCode, ActionStatus: 'FAIL' });
const NOT_A_MEMBER = refused(10007);
const ALREADY_A_MEMBER = refused(10013);
const NO_SUCH_GROUP = refused(10015);
const GROUP_EXISTS = refused(10021);

const describe = (GroupId: string) => ({ GroupId, GroupType: 'ChatRoom' });

export class ChatGroups {
  /** The groups that the cloud lists among everybody's recent conversations. */
  readonly recent = new Set<string>();
  readonly #groups = new Map<string, Group>();
  readonly #push: Push;
  #sequence = 100;

  constructor(push: Push) {
    this.#push = push;
  }

  readonly answers: Record<string, ChatAnswer> = {
    create_group: ({ GroupId }, { identifier }) => {
      if (this.#groups.has(GroupId)) return GROUP_EXISTS;
      this.#create(GroupId).members.add(identifier);
      return { GroupId };
    },
    apply_join_group: ({ GroupId }, { identifier }) => {
      // The service creates the groups that tell who is in which voice channel.
      const group = this.#groups.get(GroupId) ?? (GroupId.startsWith('gv_') && this.#create(GroupId));
      if (!group) return NO_SUCH_GROUP;
      if (group.members.has(identifier)) return ALREADY_A_MEMBER;
      group.members.add(identifier);
      return { JoinedStatus: 'JoinedSuccess', Type: 'ChatRoom' };
    },
    send_group_msg: ({ GroupId, Random, MsgBody, MsgClientTime, CloudCustomData }, { identifier }) => {
      if (!this.#groups.get(GroupId)?.members.has(identifier)) return NOT_A_MEMBER;
      const message = { ...sentBy(identifier), MsgRandom: Random, MsgBody, MsgClientTime, CloudCustomData };
      return { MsgTime: message.MsgTimeStamp, MsgSeq: this.post(GroupId, message) };
    },
    group_msg_get: ({ GroupId, ReqMsgNumber, ReqMsgSeq }, { identifier }) => {
      const group = this.#groups.get(GroupId);
      if (!group?.members.has(identifier)) return group ? NOT_A_MEMBER : NO_SUCH_GROUP;
      const upTo = group.messages.slice(0, ReqMsgSeq);
      const start = Math.max(0, upTo.length - ReqMsgNumber);
      return { RspMsgList: upTo.slice(start).reverse(), NextReqMsgSeq: start, IsFinished: start === 0 ? 2 : 1 };
    },
    // Without its groups the SDK ignores group tips, and unread counts of groups that it doesn't know.
    get_joined_group_list: () => ({
      TotalCount: 1,
      GroupIdList: [{ GroupId: 'ch_1', Type: 'ChatRoom', SelfInfo: { Role: 'Member', MsgFlag: 'AcceptAndNotify' } }],
    }),
    get_group_self_member_info: ({ GroupIdList }) => ({
      GroupInfo: GroupIdList.map((GroupId: string) => ({
        GroupId,
        ErrorCode: 0,
        Type: 'ChatRoom',
        Name: GroupId,
        AppDefinedData: [],
        MemberList: [{ Role: 'Member', MsgFlag: 'AcceptAndNotify', AppMemberDefinedData: [] }],
      })),
    }),
  };

  get recentContacts(): object[] {
    return [...this.recent].map((ToAccount) => {
      const { MsgSeq, MsgTimeStamp } = this.#groups.get(ToAccount)?.messages.at(-1) ?? {};
      return { Type: 2, ToAccount, GroupType: 'ChatRoom', MsgSeq, MsgTimeStamp };
    });
  }

  #create(id: string): Group {
    const group = { members: new Set<string>(), messages: [] };
    this.#groups.set(id, group);
    return group;
  }

  /** Stores a message, unless nobody has created the group, and returns its number. */
  post(id: string, sent: Body): number {
    const messages = this.#groups.get(id)?.messages;
    const MsgSeq = messages ? messages.length + 1 : ++this.#sequence;
    const message = { MsgRandom: MsgSeq, ...sent, MsgSeq, ToGroupId: id, GroupInfo: describe(id) };
    messages?.push(message);
    this.#tellMembers(id, { Event: 3, GroupMsgArray: [message] });
    return MsgSeq;
  }

  /** What the cloud does when the web service recalls a message. */
  recall(GroupId: string, MsgSeq: number): void {
    const message = this.#groups.get(GroupId)?.messages[MsgSeq - 1];
    if (!message) throw new Error('No such message');
    const RevokerInfo = { Revoker_Account: 'administrator' };
    Object.assign(message, { IsPlaceMsg: 2, RevokerInfo });
    const { MsgRandom: Random, MsgClientTime, TinyId } = message;
    this.#tip(5, GroupId, {
      GroupWithdrawInfoArray: [{ GroupId, MsgSeq, Random, MsgClientTime, TinyId, RevokerInfo }],
    });
  }

  /** Says that the group was renamed. */
  rename(GroupId: string): void {
    this.#tip(4, GroupId, { OpType: 6, MsgGroupNewInfo: { GroupName: GroupId } });
  }

  #tip(Event: 4 | 5, id: string, MsgBody: object): void {
    const MsgSeq = ++this.#sequence;
    const tip = {
      ...sentBy('@TIM#SYSTEM'),
      MsgSeq,
      MsgRandom: MsgSeq,
      ToGroupId: id,
      GroupInfo: describe(id),
      MsgBody,
    };
    this.#tellMembers(id, { Event, GroupTips: [tip] });
  }

  #tellMembers(id: string, event: object): void {
    this.#push(event, (user) => this.#groups.get(id)?.members.has(user) ?? true);
  }
}
