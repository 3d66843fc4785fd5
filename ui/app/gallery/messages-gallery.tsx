import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Switch } from '../../kit/controls/switch.tsx';
import { useRoute } from '../../kit/router.ts';
import { ChatInputArea } from '../../messaging/composer/chat-input-area.tsx';
import { type ChatMessage, formatDateSeparator } from '../../messaging/formats/chat-message.ts';
import { buildCompanionShareUrl } from '../../messaging/formats/companion-share.ts';
import { MessageList } from '../../messaging/messages/message-list.tsx';
import { createMessageLog } from '../../messaging/messages/message-log.ts';
import { NotificationBar } from '../../messaging/messages/notification-bar.tsx';
import type { ChatClient, IMMessage } from '../../messaging/session/sdk.ts';
import { TYPES } from '../../messaging/session/sdk.ts';
import type { CompanionProfile } from '../../service/companion/companion.ts';
import { buildInviteLink } from '../../service/guild/guild-invite.ts';
import { getApiGuildInviteLinksByCodeQueryKey } from '../../service/operations/guild-invite-links.ts';

/**
 * The index is the user ID that `say` puts in `from`, so index 0 must remain the user named by
 * `ME`.
 */
const people = ['夜航船', '橘子汽水', '阿飞', '小满'];
const ME = '0';
/**
 * In seconds, like the message times, and fixed when the module loads.
 */
const now = Math.floor(Date.now() / 1000);

/**
 * Shared by all conversations, so no two messages get the same ID, even when `everyKind` runs
 * twice.
 */
let count = 0;
/**
 * `minutesAgo` may be a fraction: 2.5 gives a time 150 s before `now`. The content is spread last,
 * so a partial message can replace any of the fields set before it.
 */
export function say(who: number, minutesAgo: number, content: string | Partial<IMMessage>): IMMessage {
  count += 1;
  const message = typeof content === 'string' ? { type: TYPES.MSG_TEXT, payload: { text: content } } : content;
  const time = Math.round(now - minutesAgo * 60);
  return { ID: `m${count}`, from: String(who), nick: people[who], time, ...message } as IMMessage;
}
/**
 * The payload carries its data as a JSON string, not as an object.
 */
const custom = (data: object) => ({ type: TYPES.MSG_CUSTOM, payload: { data: JSON.stringify(data) } });

/**
 * The empty strings become blank lines, which end a block; without them the quote would run on
 * into the list.
 */
const markdown = [
  '**八点半！**别迟到，地图看 https://zovo.example/map，密码写在 `公告`',
  '',
  '> 输的队请大家喝奶茶',
  '',
  '1. 上单 ~~阿飞~~ *小满*',
  '2. 打野',
  '   - [x] 眼',
  '   - [ ] 药水',
  '',
  '| 位置 | 人 |',
  '| --- | --: |',
  '| 中单 | 橘子汽水 |',
  '',
  '```',
  'bind space "+jump"',
  '```',
].join('\n');

/**
 * A function rather than a constant, so each conversation gets its own messages with fresh IDs.
 * Messages are listed oldest first. 1500 minutes are 25 hours, so the first ones date from before
 * today, which gives the channel more than one day to separate. The two notices replace `from`
 * after calling `say`, since `say` would turn its argument into a numeric user ID.
 */
const everyKind = (): IMMessage[] => [
  say(1, 1500, '今晚八点半五排，还差一个辅助，会开团的来'),
  say(2, 1498, {
    type: TYPES.MSG_TEXT,
    payload: { text: '我来，刚练了三把，手感火热' },
    cloudCustomData: JSON.stringify({
      replyToId: 'm1',
      replyToAuthor: '橘子汽水',
      replyToContent: '今晚八点半五排，还差一个辅助',
    }),
  }),
  say(2, 1497, '要不先来两把热身？'),
  say(1, 90, markdown),
  say(
    0,
    88,
    '主要是你跟得快，再来一把？刚才那波团战你开得太好了，直接把他们打散了，回放我看了三遍还是没看懂你怎么过的墙',
  ),
  say(0, 87, '[gamecard]{"gameName":"英雄联盟","value":"夜航船#2046"}[/gamecard]'),
  say(1, 70, {
    type: TYPES.MSG_IMAGE,
    payload: {
      imageInfoArray: [{ size: 1, url: '/images/channel/default-guild-cover.webp', width: 1600, height: 900 }],
    },
  }),
  say(1, 69, `这个图标谁画的 ![标志](${location.origin}/images/logo.webp)`),
  say(3, 60, {
    type: TYPES.MSG_FILE,
    payload: {
      fileName: '周六内战名单-最终版-真的最终版.xlsx',
      fileSize: 18_432,
      fileUrl: 'https://zovo.example/a',
    },
  }),
  say(
    3,
    50,
    custom({ msg_type: 'invite_link', invite_title: '邀请你进入 #五排上分', invite_link: buildInviteLink('abc123') }),
  ),
  say(
    3,
    49,
    custom({ msg_type: 'invite_link', invite_title: '邀请你进入 #老房间', invite_link: buildInviteLink('zzz999') }),
  ),
  say(0, 40, buildCompanionShareUrl(7)),
  say(1, 39, buildCompanionShareUrl(8)),
  { ...say(1, 20, custom({ msg_type: 'notify.new_order', order_id: 12 })), from: 'administrator' },
  {
    ...say(
      1,
      19,
      custom({
        msg_type: 'system.notification',
        title: '周年庆开始了',
        content: '登录就送头像框\n活动到周日结束',
        image_url: '/images/channel/default-guild-cover.webp',
        link_url: 'https://zovo.example',
      }),
    ),
    from: 'administrator',
  },
  say(2, 3, '到了，谁把麦开一下，我这边听不到人'),
  say(2, 2.5, '好了好了，是我自己静音了'),
];

/**
 * `manyRows` cycles through these five lines and the four people, so a pairing recurs after 20
 * rows, and the number appended to each row tells them apart. Rows are two minutes apart: of 5000,
 * the first is 10,000 minutes old and the last 2.
 */
const chatter = [
  '打！',
  '今晚还打吗？',
  '到了到了，脚步声终于能听出左右了',
  '等我五分钟，外卖到了',
  '**别**贪最后那个保险箱',
];
/** Generates a long chat history. */
export const manyRows = (total: number) =>
  Array.from({ length: total }, (_, index) =>
    say(index % people.length, (total - index) * 2, `${chatter[index % chatter.length]} ${index + 1}`),
  );

/** An offline conversation: its message log, and a function that simulates incoming messages. */
export function conversation(history: IMMessage[], days: boolean) {
  // Does nothing until the log subscribes to incoming messages; `onIMEvent` then replaces it.
  let hear: (messages: IMMessage[]) => void = () => {};
  // `days` also picks the kind of conversation: a group ID for the channel, a one-to-one ID for
  // the direct chat.
  const conversationID = days ? 'GROUPch_1' : 'C2C1';
  // `say` knows no conversation, so the ID is added here, to the history and to later messages
  // alike.
  const here = (messages: IMMessage[]) => messages.map((message) => ({ ...message, conversationID }) as IMMessage);
  // Answers each request with the whole history, whatever page was asked for.
  const getMessageList = async () => ({ data: { messageList: here(history) } });
  // Only these four methods exist, hence the cast. If the log starts calling another one, it must
  // be added here, or the call throws.
  const im = {
    getLoginUser: () => ME,
    getMessageList,
    getMessageListHopping: getMessageList,
    deleteMessage: async () => {},
  } as unknown as ChatClient;
  const log = createMessageLog({
    conversationId: conversationID,
    tag: 'Gallery',
    days,
    session: {
      getIM: () => im,
      isIMReady: () => true,
      // The session is ready from the start, so the listener runs at once, before the unsubscribe
      // function is returned.
      onIMReady: (listener) => {
        listener();
        return () => {};
      },
      onIMEvent: (event, handler) => {
        // Other events are ignored. A later subscription replaces the earlier handler.
        if (event === 'MESSAGE_RECEIVED') hear = handler as typeof hear;
        return () => {};
      },
    },
  });
  // The wrapper looks up `hear` at the time of the call. Returning the variable itself would hand
  // out the empty function if the log subscribes later.
  return { log, hear: (message: IMMessage) => hear(here([message])) };
}

/**
 * Without an infinite `staleTime` the seeded entries would count as stale at once, and mounting a
 * card would request them again.
 */
const client = new QueryClient({ defaultOptions: { queries: { staleTime: Number.POSITIVE_INFINITY } } });
/**
 * Uses the key function of the API operation rather than a handwritten key, so the entries stay in
 * step with it.
 */
const inviteKey = (code: string) => getApiGuildInviteLinksByCodeQueryKey({ path: { code } });
client.setQueryData(inviteKey('abc123'), {
  code: 0,
  data: {
    server: { id: '1', name: '峡谷夜猫子', avatar: `${location.origin}/images/logo.webp` },
    inviter: { user_id: 3, nickname: '小满' },
    target_type: 'voice_channel',
    target: { id: '2', name: '五排上分' },
    target_url: '/channels/1/2',
  },
});
// An answer without server or target, for the second invite in `everyKind`.
client.setQueryData(inviteKey('zzz999'), { code: 0, data: {} });
client.setQueryData<CompanionProfile>(['companion-detail', 7], {
  id: 7,
  user_id: 9,
  status: 1,
  nickname: '柚子茶',
  gender: 'female',
  description: '声音好听，主玩辅助，输了不怪你，赢了夸你，带你从青铜一路笑到黄金',
  game: 'lol,valorant,delta,pubg',
  recent_views: 1204,
  total_orders: 86,
});
client.setQueryData(['companion-share-reviews', 7], { total: 31, average: 4.6, positive_rate: 97 });
// A sparse profile with a different `status`, as a contrast to companion 7.
client.setQueryData<CompanionProfile>(['companion-detail', 8], { id: 8, user_id: 10, status: 0 });

/**
 * Puts the date before the time, as the direct list isn't created with `days`. `rawTime` is in
 * seconds and `Date` takes milliseconds, hence the factor 1000; a missing time counts as 0, which
 * is in 1970.
 */
const directBubble = (message: ChatMessage) => ({
  message: {
    ...message,
    timestamp: `${formatDateSeparator(new Date((message.rawTime ?? 0) * 1000))} ${message.timestamp}`,
  },
  alignment: message.isMine ? ('right' as const) : undefined,
});
/**
 * Gives a level to one author only, so names with and without one appear together.
 */
const channelBubble = (message: ChatMessage) => ({
  typography: 'channel' as const,
  meritLevelName: message.author === '橘子汽水' ? 'LV.4' : undefined,
});

/** All kinds of messages in a channel and in a direct chat. `?rows=5000` fills both with generated messages. */
export default function MessagesGallery() {
  // A missing or non-numeric parameter gives NaN, which is falsy like 0, so the page falls back to
  // `everyKind`.
  const rows = Number(useRoute().values.rows);
  // The initialiser function runs only for the first render; creating the logs directly in the
  // body would replace them, and lose received messages, on each update.
  const [{ channel, direct }] = useState(() => ({
    channel: conversation(rows ? manyRows(rows) : everyKind(), true),
    direct: conversation(rows ? manyRows(rows) : everyKind(), false),
  }));
  // Shared by both lists, though only the channel has a composer to show it.
  const [reply, setReply] = useState<ChatMessage>();
  const [notice, setNotice] = useState(true);
  // Hiding unmounts the lists but not the logs, so messages can still arrive meanwhile.
  const [shown, setShown] = useState(true);
  // The arrow function returns the result of `open`, which React takes as the effect's cleanup.
  useEffect(() => channel.log.open(), [channel]);
  useEffect(() => direct.log.open(), [direct]);
  const actions = {
    onReply: setReply,
    replyingTo: reply?.id,
    onAvatarClick: () => {},
    reportContext: { source: 'gallery' },
  };

  const hearMore = () => {
    // `say` is called inside the loop, so each conversation receives a message with its own ID.
    for (const { hear } of [channel, direct]) hear(say(2, 0, '再来一把？'));
  };

  return (
    <QueryClientProvider client={client}>
      <div className="flex h-full flex-col bg-page">
        <header className="flex items-center gap-3 border-b border-line px-5 py-2">
          <Button size="s" onClick={hearMore}>
            收到一条
          </Button>
          <Switch label="显示" checked={shown} onChange={setShown} />
          <Switch label="提示条" checked={notice} onChange={setNotice} />
        </header>
        {shown && (
          <div className="grid min-h-0 grow grid-cols-2 divide-x divide-line">
            <section className="flex min-h-0 flex-col">
              <MessageList
                log={channel.log}
                grouped
                bubble={channelBubble}
                start={<p className="px-5 pt-4 text-faint">欢迎来到 #闲聊大厅 频道的开头。</p>}
                {...actions}
              />
              <Composer reply={reply} onCancelReply={() => setReply(undefined)} hear={channel.hear} />
            </section>
            <section className="flex min-h-0 flex-col">
              <div className="px-5 pt-3 empty:hidden">
                <NotificationBar
                  visible={notice}
                  message="添加好友，方便以后一直聊天"
                  actionText="添加好友"
                  onClose={() => setNotice(false)}
                />
              </div>
              <MessageList log={direct.log} bubble={directBubble} mayDelete={() => true} {...actions} />
            </section>
          </div>
        )}
      </div>
    </QueryClientProvider>
  );
}

interface ComposerProps {
  reply?: ChatMessage;
  onCancelReply: () => void;
  hear: (message: IMMessage) => void;
}

/** A separate component, so that typing doesn't re-render the message rows. */
function Composer({ reply, onCancelReply, hear }: ComposerProps) {
  const [text, setText] = useState('');
  return (
    <div className="px-5 pt-1 pb-5">
      <ChatInputArea
        value={text}
        onChange={setText}
        onSend={(given) => {
          hear(say(1, 0, given ?? text));
          // As `given` is undefined only when the draft itself was sent, text passed directly
          // leaves the draft in place.
          if (given === undefined) setText('');
        }}
        replyTo={reply && { id: reply.id, name: reply.author ?? '', content: reply.content ?? '' }}
        onCancelReply={onCancelReply}
      />
    </div>
  );
}
