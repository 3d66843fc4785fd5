/*
 * Shows the direct conversation with one peer and lets the viewer write, reply and send a friend
 * request. `ChatConversation` chooses the `DirectChats` that holds the draft, the reply and the
 * logs; `Conversation` takes the peer's log from it and opens it. `Messages` and `Composer` then
 * subscribe to that shared state separately: choosing a reply in the list sets `chats.reply`,
 * which the composer displays and can clear. A change of peer remounts `Messages` but only updates
 * `Composer`, so state local to the composer has to cope with a new peer.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import {
  type MouseEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { useNow } from '../../kit/hooks/use-now.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { useStore } from '../../kit/store.ts';
import { answerOf } from '../../service/client.ts';
import { postApiFriendRequest } from '../../service/operations/friend.ts';
import { friendCard, type UserCardProfile } from '../../service/people/friend.ts';
import { friendshipQuery, useFriends } from '../../service/people/friend-queries.ts';
import { avatarUrl, DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { useUser } from '../../service/session/current-user.ts';
import { ChatInputArea, type ChatInputAreaHandle } from '../composer/chat-input-area.tsx';
import { uploadInlineImage } from '../composer/upload-inline-image.ts';
import {
  formatDirectMessageOrigin,
  getDirectMessageOrigin,
  subscribeDirectMessageOrigin,
} from '../direct-message-origin-store.ts';
import { type ChatMessage, formatDateSeparator } from '../formats/chat-message.ts';
import { isSystemMessageAccount } from '../formats/system-notice.ts';
import { MessageList } from '../messages/message-list.tsx';
import type { MessageLog, MessageLogState } from '../messages/message-log.ts';
import { replyTarget } from '../messages/message-summary.ts';
import { NotificationBar } from '../messages/notification-bar.tsx';
import { createDirectChats, type DirectChats } from './direct-chats.ts';
import { dismissPrompt, isPromptDismissed } from './friend-prompt.ts';
import { PersonCards, type ShownPerson } from './person-cards.tsx';
import { PresenceDot } from './presence-dot.tsx';

export interface ChatConversationProps {
  /** The peer; without one the conversation is empty. */
  selectedUserId?: string;
  /** The peer's display name. */
  userName: string;
  /** `companion` is for marketplace chats: no header bar and no friend request prompt. */
  surface?: 'default' | 'companion';
  /** The peer's picture at the beginning of a companion chat. */
  headerAvatar?: string;
}

/** Module-level state for the chat window's single view, so that the draft survives a remount. */
const windowChats = createDirectChats();

/** The direct conversation with one other user: `<ChatConversation selectedUserId="1003" userName="橘子汽水" />` */
export function ChatConversation({ selectedUserId, surface = 'default', ...view }: ChatConversationProps) {
  const companion = surface === 'companion';
  // Each companion chat has chats of its own, so its draft and reply don't mix with those of the
  // main window. The choice is made on mount, and a later change of `surface` doesn't repeat it.
  const [chats] = useState(() => (companion ? createDirectChats() : windowChats));
  // Returns only after the hook above, because hooks must run in the same order in each render.
  if (!selectedUserId) return companion ? null : NOTHING_SAID;
  return <Conversation {...view} chats={chats} peerId={selectedUserId} companion={companion} />;
}

interface ConversationProps extends Pick<ChatConversationProps, 'userName' | 'headerAvatar'> {
  chats: DirectChats;
  peerId: string;
  companion: boolean;
}

function Conversation(conversation: ConversationProps) {
  const { chats, peerId, userName } = conversation;
  // Memoised so that the effect below runs for a new peer, not after each render.
  const log = useMemo(() => chats.logOf(peerId), [chats, peerId]);
  // The result of `open` serves as the effect's cleanup, run when the log changes or the view
  // unmounts. Layout effects of the children run before this one, so they can't rely on the log
  // being open.
  useLayoutEffect(() => chats.open(log), [chats, log]);

  return (
    <section aria-label={userName} className="flex min-h-0 grow flex-col">
      {/* Keyed by peer, to reset menus, confirmations and cards. Only the composer stays mounted. */}
      <Messages key={peerId} {...conversation} log={log} />
      {!isSystemMessageAccount(peerId) && <Composer {...conversation} log={log} />}
    </section>
  );
}

type PartProps = ConversationProps & { log: MessageLog };

function Messages({ chats, log, peerId, userName, companion, headerAvatar }: PartProps) {
  const reply = useStore(chats.reply);
  const [person, setPerson] = useState<ShownPerson>();
  const { data: user } = useUser();
  const { data: friends } = useFriends();
  // `user_id` is converted because peer ids are strings here; a strict comparison of the two types
  // would fail for each friend.
  const friend = friends?.find(({ user_id }) => String(user_id) === peerId);
  const friendship = useFriendship(peerId);
  const viewerId = user ? String(user.id) : '';
  const isSystem = isSystemMessageAccount(peerId);
  // The start of the local day in milliseconds. It is the same number at 14:00 and 14:01 and
  // changes at midnight, so `bubble` keeps its identity as the minutes pass and the day prefixes
  // are still renewed the next day.
  const today = new Date(useNow(60_000)).setHours(0, 0, 0, 0);
  const bubble = useMemo(() => bubbleOn(today, isSystem), [today, isSystem]);

  // For a peer who isn't in the friend list, only the id and the name are known, and the id
  // doubles as the UID.
  const peerCard: UserCardProfile = friend ? friendCard(friend) : { id: peerId, uid: peerId, name: userName };
  const openCard = (message: ChatMessage, { currentTarget }: MouseEvent) => {
    // Undefined until the current user has loaded; the card then falls back on what the message
    // says.
    const own = user && { ...user, id: viewerId, name: user.nickname || '我', avatar: avatarUrl(user.avatar) };
    const known = message.isMine ? own : peerCard;
    const id = message.senderUserId ?? '';
    // Each field falls back by itself, and `||` skips empty strings too. For a peer who isn't a
    // friend, the name comes from `peerCard`, but the picture comes from the message, since that
    // card has none.
    setPerson({
      profile: {
        ...known,
        id: known?.id || id,
        uid: known?.uid || id,
        name: known?.name || message.author || userName,
        avatar: known?.avatar || avatarUrl(message.avatar),
      },
      anchorRect: currentTarget.getBoundingClientRect(),
    });
  };

  return (
    <>
      {!companion && (
        <ConversationBar name={userName} online={isSystem ? undefined : friend?.online === true}>
          {friendship.isFriend === false && (
            <>
              <Origin viewerId={viewerId} peerId={peerId} />
              <Button size="s" disabled={friendship.requested} onClick={friendship.request}>
                {friendship.requested ? '已发送好友请求' : '添加好友'}
              </Button>
            </>
          )}
        </ConversationBar>
      )}
      {!companion && (
        <div
          className={`grid shrink-0 transition-[grid-template-rows] duration-200 ${friendship.prompted ? 'grid-rows-[1fr]' : 'grid-rows-[0fr]'}`}
        >
          <div className="min-h-0 overflow-hidden">
            <div className="px-5 pt-3 pb-1">
              <NotificationBar
                visible={friendship.prompted}
                message="添加好友，方便以后一直聊天"
                actionText={friendship.requested ? '已发送' : '添加好友'}
                onAction={friendship.request}
                onClose={friendship.dismiss}
              />
            </div>
          </div>
        </div>
      )}
      <MessageList
        log={log}
        bubble={bubble}
        start={companion && <Introduction name={userName} avatar={headerAvatar || peerCard.avatar} />}
        empty={companion ? undefined : NOTHING_SAID}
        reportContext={{ source: 'direct_chat', conversation_user_id: peerId }}
        mayDelete={everybody}
        {...(!isSystem && { onReply: chats.reply.set, replyingTo: reply?.id, onAvatarClick: openCard })}
      />
      <PersonCards
        person={person}
        onClose={() => setPerson(undefined)}
        currentUserId={viewerId}
        isFriend={friendship.isFriend || friend !== undefined}
        friendRequestSent={friendship.requested}
        onAddFriend={friendship.request}
      />
    </>
  );
}

/**
 * A single element for both uses. As its reference doesn't change, React can skip it when the
 * parent renders again.
 */
const NOTHING_SAID = <EmptyState title="暂无消息" className="h-4/5" />;

/**
 * Defined once, so that the list receives the same function in each render.
 */
const everybody = () => true;

/** Prefixes a message's time with its day; `today` is the start of the current day. */
const bubbleOn = (today: number, isSystem: boolean) => (message: ChatMessage) => {
  // `rawTime` is in seconds and `Date` takes milliseconds, hence the factor. A missing or zero
  // time gets no day.
  const day = message.rawTime ? formatDateSeparator(new Date(message.rawTime * 1000), new Date(today)) : '';
  // A copy, so the message in the log stays as it is. Empty parts are filtered out: without a day,
  // `14:30` stays `14:30` and gains no leading space. In a system conversation, even the viewer's
  // own messages are on the left.
  return {
    message: { ...message, timestamp: [day, message.timestamp].filter(Boolean).join(' ') },
    alignment: message.isMine && !isSystem ? ('right' as const) : ('left' as const),
  };
};

/** Whether the peer is a friend, if known, and a function that sends a friend request. */
function useFriendship(peerId: string) {
  // Undefined for a system account or an id that isn't a positive number; then no friendship is
  // looked up and no prompt appears.
  const userId = isSystemMessageAccount(peerId) ? undefined : positiveId(peerId);
  // Read once per mount, which is enough because `Messages` is keyed by peer. Dismissing the
  // prompt doesn't change it, so the button in the header remains until the conversation is opened
  // anew.
  const [asked] = useState(() => userId !== undefined && !isPromptDismissed(peerId));
  const [dismissed, setDismissed] = useState(false);
  // The 0 only fills the argument: without a `userId`, `asked` is false and the query is disabled.
  const check = useQuery({ ...friendshipQuery(userId ?? 0), enabled: asked });
  const request = useMutation({
    mutationFn: () => answerOf(postApiFriendRequest({ body: { target_user_id: Number(peerId) } })),
  });
  // Undefined means not known, either because nothing was asked or because the answer hasn't come.
  // Callers therefore compare with `false`, so that a friend doesn't briefly see an offer to add
  // the peer.
  const isFriend = asked ? check.data : undefined;
  return {
    isFriend,
    requested: request.isSuccess,
    prompted: isFriend === false && !dismissed,
    /** Sends at most one request. The query client reports errors. */
    request: async () => {
      // A pending or successful request blocks another, while a failed one may be repeated.
      // `mutateAsync` rejects on failure, and the empty `catch` keeps that from becoming an
      // unhandled rejection.
      if (request.isIdle || request.isError) await request.mutateAsync().catch(() => {});
    },
    dismiss: () => {
      // The state hides the prompt now; `dismissPrompt` is for later mounts, which ask
      // `isPromptDismissed` first.
      setDismissed(true);
      dismissPrompt(peerId);
    },
  };
}

/**
 * An undefined `online` hides the dot, as for system accounts, whereas `false` shows the peer as
 * offline.
 */
function ConversationBar({ name, online, children }: { name: string; online?: boolean; children: ReactNode }) {
  return (
    <header className="flex h-13 shrink-0 items-center gap-2 border-b border-line px-5">
      {online !== undefined && <PresenceDot online={online} />}
      <h1 className="mr-auto truncate font-semibold">{name}</h1>
      {children}
    </header>
  );
}

function Origin({ viewerId, peerId }: { viewerId: string; peerId: string }) {
  // The subscribe function is memoised because React subscribes again whenever it gets a different
  // one. The snapshot is the finished label, which compares by value; a new object from each call
  // would make React render endlessly.
  const label = useSyncExternalStore(
    useCallback((changed) => subscribeDirectMessageOrigin(viewerId, peerId, changed), [viewerId, peerId]),
    () => formatDirectMessageOrigin(getDirectMessageOrigin(viewerId, peerId)),
  );
  return <span className="truncate text-hint text-faint">{label}</span>;
}

function Introduction({ name, avatar }: { name: string; avatar?: string }) {
  return (
    <div className="flex flex-col items-center gap-1 px-5 pt-8 pb-4 text-center">
      <Picture
        src={avatarUrl(avatar)}
        fallback={DEFAULT_USER_AVATAR}
        className="mb-2 size-18 rounded-full object-cover"
      />
      <h2 className="text-title font-semibold">{name}</h2>
      <p className="text-note text-muted">这里是您与 @{name} 私信记录的开头。</p>
    </div>
  );
}

/**
 * Picks out the one flag that the composer needs, so that a new message need not render it again.
 */
const isLoading = ({ loading }: MessageLogState) => loading;

/** A separate component, so that typing doesn't re-render the message rows. */
function Composer({ chats, log, peerId, userName, companion }: PartProps) {
  // The draft and the reply live in `chats` rather than in local state, because `Messages` sets
  // the reply and the draft must outlast this component.
  const draft = useStore(chats.draft);
  const reply = useStore(chats.reply);
  const loading = useStore(log, isLoading);
  const field = useRef<ChatInputAreaHandle>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again for each peer.
  useEffect(() => {
    // Focus the composer when a conversation opens, except in a marketplace chat.
    if (!companion) field.current?.focus();
  }, [companion, peerId]);

  // The handlers keep the `peerId` of the render that created them. A picture picked for peer 1003
  // that is ready only after a switch to another peer is still sent to 1003.
  return (
    <div className="flex min-h-0 flex-col px-5 pt-3 pb-5">
      <ChatInputArea
        ref={field}
        conversationId={log.conversationId}
        deferEditor={loading}
        value={draft}
        onChange={chats.draft.set}
        onSend={(text) => chats.sendText(peerId, text)}
        placeholder={`给 ${userName} 发消息`}
        variant={companion ? 'companion' : 'default'}
        replyTo={reply && replyTarget(reply)}
        onCancelReply={() => chats.reply.set(undefined)}
        onImageUpload={uploadInlineImage}
        onImageSelect={(file) => chats.sendImage(peerId, file)}
        onFileSelect={(file) => chats.sendFile(peerId, file)}
      />
    </div>
  );
}
