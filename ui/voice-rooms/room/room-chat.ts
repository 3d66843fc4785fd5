/*
 * Builds a room's group chat and splits its custom messages from the rest. Live custom messages
 * are dropped by convert and read in onReceived instead, which adds their lines to the chat and
 * refetches the room if an event changed it.
 */
import type { Store } from '../../kit/store.ts';
import { imMessageToChatMessage } from '../../messaging/formats/chat-message.ts';
import { createGroupChat, type GroupChat } from '../../messaging/group/group-chat.ts';
import { TYPES } from '../../messaging/session/sdk.ts';
import { refreshRoom } from './room-detail.ts';
import { readRoomEvents } from './room-events.ts';

/** A room's text chat, with a line for each of its events. */
export function createRoomChat(roomId: string, draft: Store<string>): GroupChat {
  const chat = createGroupChat({
    groupId: roomId,
    tag: 'RoomVoice',
    cue: 'voice-interaction',
    casual: true,
    keepsRows: true,
    draft,
    convert: (message, viewerId, live) =>
      live && message.type === TYPES.MSG_CUSTOM ? undefined : imMessageToChatMessage(message, viewerId),
    // The callback uses chat before its declaration has finished, so it may run only after
    // createGroupChat has returned.
    onReceived: function handleRoomGroupMessages(messages) {
      const { lines, roomChanged } = readRoomEvents(messages);
      if (lines.length > 0) chat.add(lines);
      if (roomChanged) void refreshRoom(roomId);
    },
  });
  return chat;
}
