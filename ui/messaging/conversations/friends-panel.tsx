import { useMutation, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { ChatIcon, CloseIcon, UserMinusIcon, UserPlusIcon } from '../../kit/display/icons.ts';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { listOf, recordsOf } from '../../kit/record.ts';
import { useStore } from '../../kit/store.ts';
import { answerOf } from '../../service/client.ts';
import {
  deleteApiFriendBlacklistByUserId,
  getApiFriendBlacklistOptions,
  getApiFriendBlacklistQueryKey,
} from '../../service/operations/friend.ts';
import { useFriends } from '../../service/people/friend-queries.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { queryClient } from '../../service/query-client.ts';
import { imSession } from '../session/im.ts';
import { AddFriend } from './add-friend.tsx';
import { type ChatUser, ChatUserList, chatUser } from './chat-user-list.tsx';
import { conversationList } from './conversation-list.ts';
import { acceptFriend, refuseFriend, removeFriend } from './friend-actions.ts';

export type FriendsTab = 'online' | 'all' | 'requests' | 'blocklist';

const TABS: { value: FriendsTab; label: string }[] = [
  { value: 'online', label: '在线' },
  { value: 'all', label: '全部' },
  { value: 'requests', label: '请求' },
  { value: 'blocklist', label: '黑名单' },
];

export interface FriendsPanelProps {
  activeTab: FriendsTab;
  onTabChange: (tab: FriendsTab) => void;
  onSelectUser: (userId: string) => void;
  searchQuery: string;
  showAddFriend: boolean;
  /** Omit to hide the option of adding friends. */
  onAddFriend?: () => void;
}

/** Friends, requests and the blocklist; shown when no conversation is open. */
export function FriendsPanel({ activeTab, onTabChange, onAddFriend, ...panel }: FriendsPanelProps) {
  return (
    <section aria-label="好友" className="flex min-h-0 grow flex-col">
      <header className="flex h-13 shrink-0 items-end justify-between border-b border-line px-5">
        <Tabs label="好友" tabs={TABS} value={activeTab} onChange={onTabChange} className="[&>button]:pb-3.75" />
        {onAddFriend && (
          <Button
            size="s"
            look={panel.showAddFriend ? 'plain' : 'primary'}
            onClick={onAddFriend}
            className="self-center"
          >
            <UserPlusIcon />
            添加好友
          </Button>
        )}
      </header>
      <Body tab={activeTab} {...panel} />
    </section>
  );
}

type BodyProps = Pick<FriendsPanelProps, 'onSelectUser' | 'searchQuery' | 'showAddFriend'> & { tab: FriendsTab };

function Body({ tab, searchQuery, showAddFriend, onSelectUser }: BodyProps) {
  if (showAddFriend) return <AddFriend />;
  if (searchQuery.trim()) {
    return <p className="grid grow place-items-center pb-20 text-faint">点击左侧搜索结果打开会话</p>;
  }
  if (tab === 'requests') return <RequestList />;
  if (tab === 'blocklist') return <Blocklist />;
  return <FriendList onlineOnly={tab === 'online'} onSelectUser={onSelectUser} />;
}

function FriendList({ onlineOnly, onSelectUser }: { onlineOnly: boolean; onSelectUser: (userId: string) => void }) {
  const { data: friends, isError, refetch } = useFriends();
  const [leaving, setLeaving] = useState<ChatUser>();
  const [clearHistory, setClearHistory] = useState(true);
  const shown = friends?.filter(({ online }) => online || !onlineOnly);

  return (
    <>
      <ChatUserList
        key={String(onlineOnly)}
        users={shown?.map((friend) => chatUser(friend.user_id, friend, friend.remark || friend.nickname))}
        failed={isError}
        onRetry={refetch}
        framed
      >
        {(user) => (
          <>
            <IconButton label="私信" tip="top" onClick={() => onSelectUser(user.id)}>
              <ChatIcon />
            </IconButton>
            <IconButton label="删除好友" tip="top" onClick={() => setLeaving(user)}>
              <UserMinusIcon />
            </IconButton>
          </>
        )}
      </ChatUserList>
      <DeleteFriendDialog
        friend={leaving}
        clearHistory={clearHistory}
        onClearHistoryChange={setClearHistory}
        onClose={() => setLeaving(undefined)}
      />
    </>
  );
}

interface DeleteFriendDialogProps {
  friend: ChatUser | undefined;
  clearHistory: boolean;
  onClearHistoryChange: (clear: boolean) => void;
  onClose: () => void;
}

function DeleteFriendDialog({ friend, clearHistory, onClearHistoryChange, onClose }: DeleteFriendDialogProps) {
  const [remove, removing] = useBusy(async () => {
    if (friend && (await removeFriend(friend.id, clearHistory))) onClose();
  });
  return (
    <Dialog
      open={friend !== undefined}
      onClose={onClose}
      title="删除好友"
      width={420}
      footer={
        <>
          <Button onClick={onClose}>取消</Button>
          <Button look="danger" busy={removing} onClick={remove}>
            {removing ? '删除中...' : '确认删除'}
          </Button>
        </>
      }
    >
      <p className="mb-4 text-muted">确定删除好友 {friend?.name}？</p>
      <Checkbox checked={clearHistory} onChange={onClearHistoryChange}>
        同时清空聊天记录
      </Checkbox>
    </Dialog>
  );
}

function RequestList() {
  const { requests } = useStore(conversationList);
  const [answers, setAnswers] = useState<Record<string, '已添加' | '已拒绝'>>({});
  const ready = useStore(imSession.readiness);
  if (ready && !requests) return <LoadingState />;

  const answer = async (userId: string, accept: boolean) => {
    if (!(await (accept ? acceptFriend : refuseFriend)(userId))) return;
    setAnswers((now) => ({ ...now, [userId]: accept ? '已添加' : '已拒绝' }));
  };
  return (
    <ChatUserList
      users={listOf(requests).map(({ userID, nick, avatar }) => ({
        id: userID,
        avatar: avatarUrl(avatar),
        name: nick || userID,
        uid: userID,
      }))}
    >
      {({ id }) => (
        <>
          {!answers[id] && (
            <IconButton label="拒绝" tip="top" onClick={() => answer(id, false)}>
              <CloseIcon />
            </IconButton>
          )}
          <Button
            size="s"
            look={answers[id] ? 'plain' : 'primary'}
            disabled={id in answers}
            onClick={() => answer(id, true)}
          >
            {answers[id] ?? '确认添加'}
          </Button>
        </>
      )}
    </ChatUserList>
  );
}

function Blocklist() {
  const blocked = useQuery({ ...getApiFriendBlacklistOptions(), staleTime: 30_000, meta: { silent: true } });
  const [unblocked, setUnblocked] = useState<readonly string[]>([]);
  const unblock = useMutation({
    mutationFn: (id: string) => answerOf(deleteApiFriendBlacklistByUserId({ path: { user_id: Number(id) } })),
    onSuccess: (_, id) => {
      setUnblocked((now) => [...now, id]);
      void queryClient.invalidateQueries({ queryKey: getApiFriendBlacklistQueryKey() });
    },
    meta: { silent: true },
  });
  return (
    <ChatUserList
      users={blocked.data && recordsOf(blocked.data.data).map((user) => chatUser(user.user_id, user))}
      failed={blocked.isError}
      onRetry={blocked.refetch}
    >
      {({ id }) => (
        <Button size="s" disabled={unblocked.includes(id)} onClick={() => unblock.mutateAsync(id).catch(() => {})}>
          {unblocked.includes(id) ? '已撤销' : '撤销拉黑'}
        </Button>
      )}
    </ChatUserList>
  );
}
