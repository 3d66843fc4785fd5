/*
 * Shows a room's text chat in a side panel, with the message list above and the input below. Both
 * work on the one GroupChat passed in: the list reads its log, and the composer reads and writes
 * its draft store. The text of a system row is worked out at render time from the current member
 * names, not when the event arrives.
 */
import { memo, useCallback, useEffect } from 'react';
import { useStore } from '../../kit/store.ts';
import { ChatInputArea } from '../../messaging/composer/chat-input-area.tsx';
import type { ChatMessage } from '../../messaging/formats/chat-message.ts';
import type { GroupChat } from '../../messaging/group/group-chat.ts';
import { MessageList } from '../../messaging/messages/message-list.tsx';
import { ChatSidePanel, compactInvites, EmptyVoiceChat } from '../panels/chat-side-panel.tsx';
import { roomEventText } from './room-events.ts';

interface RoomChatPanelProps {
  chat: GroupChat;
  roomName: string;
  memberNames: ReadonlyMap<string, string>;
  onClose: () => void;
}

export const RoomChatPanel = memo(({ chat, roomName, memberNames, onClose }: RoomChatPanelProps) => {
  // The value watch() returns becomes the effect's cleanup, so it runs when the panel unmounts or
  // gets another chat.
  useEffect(() => chat.watch(), [chat]);
  // Yields false for rows of other types. A new memberNames map gives a new callback, so lines
  // that lacked a name can pick it up.
  const line = useCallback(
    (row: ChatMessage) => row.type === 'system' && <RoomSystemMessage text={roomEventText(row, memberNames)} />,
    [memberNames],
  );
  const empty = <EmptyVoiceChat />;
  return (
    <ChatSidePanel onClose={onClose}>
      <MessageList smooth log={chat.log} line={line} bubble={compactInvites} empty={empty} whileLoading={empty} />
      <Composer chat={chat} roomName={roomName} />
    </ChatSidePanel>
  );
});

const RoomSystemMessage = ({ text }: { text: string }) => (
  <div className="flex justify-center px-5 pt-3">
    <p className="rounded-m bg-raised px-3 py-0.5 text-center text-hint wrap-anywhere text-muted">{text}</p>
  </div>
);

function Composer({ chat, roomName }: Pick<RoomChatPanelProps, 'chat' | 'roomName'>) {
  // Subscribing here and not in the panel keeps each keystroke from rendering the message list
  // again.
  const draft = useStore(chat.draft);
  return (
    <div className="flex min-h-0 flex-col px-5 pt-3 pb-5">
      <ChatInputArea
        value={draft}
        onChange={chat.draft.set}
        onSend={chat.sendText}
        placeholder={`给 ${roomName} 发消息`}
      />
    </div>
  );
}
