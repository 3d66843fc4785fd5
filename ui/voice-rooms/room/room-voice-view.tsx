/*
 * Puts a room's screen together from the cached record, the voice connection and the text chat.
 * The outer component keeps what outlives a room, and the inner one is mounted anew for each room.
 * Connection data is used only if it belongs to this room; without it the entrance takes the place
 * of the tiles. While it is there, arrivals and departures refetch the record, whose member names
 * then label both tiles and chat lines.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { createStore, type Store, useStore } from '../../kit/store.ts';
import type { EnterRoom } from '../../service/room/team-room.ts';
import { useUser } from '../../service/session/current-user.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { ShareStage } from '../share/share-stage.tsx';
import { useScreenShares } from '../share/use-screen-shares.ts';
import { type MenuShape, useParticipantMenu } from '../tiles/use-participant-menu.tsx';
import { createRoomChat } from './room-chat.ts';
import { RoomChatPanel } from './room-chat-panel.tsx';
import { kickRoomMember, readRoomDetail, refreshRoom, roomDetailQuery } from './room-detail.ts';
import { RoomEntrance } from './room-entrance.tsx';
import { RoomGrid } from './room-grid.tsx';
import { RoomHeader } from './room-header.tsx';
import { buildRoomParticipantList } from './room-participants.ts';

export interface RoomVoiceViewProps {
  roomId: string;
  guildId: string;
  guildName?: string;
  onJoinRoom: EnterRoom;
  onOpenEnergySupply: () => void;
}

/**
 * For another member who can be kicked and added as a friend this gives 40 * 6 + 16 + 68 = 324;
 * for the user's own menu with neither, 40 * 4 + 16 = 176.
 */
const menuHeight = ({ isSelf, canAddFriend, canKick }: MenuShape) =>
  40 * (4 + Number(canKick) + Number(canAddFriend)) + 16 + (isSelf ? 0 : 68);

/** A team-up room. It displays and controls the voice connection, but never joins by itself, and never leaves. */
export function RoomVoiceView(view: RoomVoiceViewProps) {
  // Only these two pieces of state persist from one room to the next.
  const [chatOpen, setChatOpen] = useState(false);
  const [draft] = useState(() => createStore(''));
  // The key discards all of Room's state when the room changes, including its chat object.
  return <Room key={view.roomId} {...view} {...{ chatOpen, setChatOpen, draft }} />;
}

interface RoomProps extends RoomVoiceViewProps {
  chatOpen: boolean;
  setChatOpen: (open: boolean) => void;
  draft: Store<string>;
}

function Room({ roomId, guildId, guildName, chatOpen, setChatOpen, draft, ...on }: RoomProps) {
  const { onJoinRoom, onOpenEnergySupply } = on;
  const { data: user } = useUser();
  const myId = String(user?.id ?? '');
  const { data: record } = useQuery(roomDetailQuery(roomId));
  // While the record is the same, so is the memberNames map, which spares the memoized chat panel
  // needless renders.
  const room = useMemo(() => readRoomDetail(record), [record]);
  const { roomName, ownerId, memberNames } = room;
  // Without the first test, a user and a record that haven't loaded would both give '' and make
  // the visitor an owner.
  const isOwner = myId !== '' && ownerId === myId;
  // The server in the room's record comes first; the one from the props fills in until it is
  // known.
  const place = {
    guildId: room.guildId || guildId.trim(),
    guildName: guildName || '服务器',
    channelId: roomId,
    channelName: roomName,
  };

  // A connection to another channel counts as none, so its participants can't appear here.
  const live = useVoice(({ connected, channelId, participants, remoteUsers, micOn, localSpeaking }) =>
    connected && channelId === roomId ? { participants, remoteUsers, micOn, localSpeaking } : undefined,
  );
  const participants = live ? buildRoomParticipantList(live, memberNames, user) : [];
  const connectedHere = live !== undefined;
  // Refresh the member counts when a user joins or leaves, but not when a microphone changes; and the record, in which
  // the service shows the password only to members.
  const present = live?.remoteUsers.map(({ userId }) => userId).join();
  // Ids are joined into a string, such as '7,8', so that equal lists compare as equal. Alone in
  // the room it is '', which still refreshes; undefined means not connected.
  useEffect(() => {
    if (present !== undefined) void refreshRoom(roomId);
  }, [present, roomId]);

  // The initializer runs once per mount, which is enough because the key fixes roomId for this
  // component's lifetime.
  const [chat] = useState(() => createRoomChat(roomId, draft));
  // What open() returns serves as the cleanup, so it runs when the connection to this room ends or
  // the view unmounts.
  useEffect(() => (connectedHere ? chat.open() : undefined), [chat, connectedHere]);
  const chatUnread = useStore(chat.unread);
  // A plain arrow function would be new on each render and defeat the memo of RoomChatPanel.
  const closeChat = useStable(() => setChatOpen(false));

  const shares = useScreenShares(myId, 'RoomVoiceView');
  // Only an owner's menu gets a kick handler; for others it is undefined.
  const menu = useParticipantMenu({
    place,
    reportContext: { source: 'room_voice_view', room_id: roomId },
    checkFailed: '[RoomVoice] 好友关系查询失败:',
    height: menuHeight,
    onKick: isOwner ? (userId) => void kickRoomMember(roomId, userId) : undefined,
  });

  return (
    <div className="flex h-full min-w-0 flex-col">
      <RoomHeader
        {...{ place, room, isOwner, chatOpen, chatUnread, onOpenEnergySupply }}
        headCount={participants.length}
        onToggleChat={() => setChatOpen(!chatOpen)}
      />
      <div className="relative grow overflow-clip">
        {connectedHere ? (
          <ShareStage {...{ shares, participants, ownerId, onOpenEnergySupply }}>
            <RoomGrid {...{ shares, participants, ownerId }} onMenu={menu.open} />
          </ShareStage>
        ) : (
          <RoomEntrance {...{ roomId, onJoinRoom }} />
        )}
        {chatOpen && <RoomChatPanel {...{ chat, roomName, memberNames }} onClose={closeChat} />}
      </div>
      {menu.layers}
    </div>
  );
}
