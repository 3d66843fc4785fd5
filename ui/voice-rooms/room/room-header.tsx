/*
 * Draws the bar above a room: name, head count, invitation, lock, energy promotion and chat
 * button. It keeps only whether the edit and invitation dialogs are open; everything else comes
 * from the parent, and clicks on the chat and promotion buttons go back to it. Edits saved in the
 * dialog are written to the query cache, from which the parent's next render brings the new name
 * down again.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { ChatIcon, EditIcon, ShareIcon, SpeakerIcon, UsersIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { onDemand } from '../../kit/on-demand.tsx';
import { InviteShareModal } from '../../screens.ts';
import { ChannelHeaderButton } from '../../service/guild/channel-header.tsx';
import { EnergyPromoButton } from '../energy-promo-button.tsx';
import { applySavedRoomEdits, type RoomDetail } from './room-detail.ts';
import { RoomLock } from './room-lock.tsx';

/**
 * The dynamic import keeps the edit form out of the code that loads with the header.
 */
const EditRoomDialog = onDemand(async () => (await import('../room-form/edit-room-dialog.tsx')).EditRoomDialog);

interface RoomHeaderProps {
  /**
   * Passed whole to the invitation dialog. While guildId is empty the invitation button is
   * disabled.
   */
  place: { guildId: string; guildName: string; channelId: string; channelName: string };
  room: RoomDetail;
  isOwner: boolean;
  /**
   * The number of people to show before the slash; the maximum after it comes from the room's
   * record.
   */
  headCount: number;
  chatOpen: boolean;
  /**
   * The button's unread mark also needs chatOpen to be false, so an open panel shows none.
   */
  chatUnread: boolean;
  onToggleChat: () => void;
  onOpenEnergySupply: () => void;
}

/**
 * The two callbacks are gathered in on.
 */
export function RoomHeader({ place, room, isOwner, headCount, chatOpen, chatUnread, ...on }: RoomHeaderProps) {
  // A room's id is the id of its voice channel, so place already carries it.
  const roomId = place.channelId;
  const [editing, setEditing] = useState(false);
  const [inviting, setInviting] = useState(false);
  // Used twice below: inside the edit button for the owner, and as plain text for everyone else.
  // Long names are cut off.
  const name = <span className="max-w-57.5 truncate">{room.roomName}</span>;

  return (
    <header className="flex h-15 shrink-0 items-center gap-2.5 border-b border-line pr-3 pl-5 beside-badge:pr-46">
      <SpeakerIcon className="text-success" />
      <h1 className="flex min-w-0 text-[20px] font-bold">
        {isOwner ? (
          <button
            type="button"
            title="编辑房间信息"
            onClick={() => setEditing(true)}
            className="group flex min-w-0 items-center gap-1.5 rounded-s"
          >
            {name}
            <EditIcon className="size-4 text-faint transition-colors group-hover:text-text" />
          </button>
        ) : (
          name
        )}
      </h1>
      <Tag tone="quiet" className="tabular-nums">
        <UsersIcon />
        {`${headCount}/${room.maxPlayers}`}
      </Tag>
      <Button
        size="s"
        disabled={!place.guildId}
        title={place.guildId ? '邀请好友加入房间' : '邀请信息加载中'}
        onClick={() => setInviting(true)}
      >
        <ShareIcon />
        邀请/分享
      </Button>
      <RoomLock roomId={roomId} isOwner={isOwner} isPrivate={room.isPrivate} password={room.password} />
      <EnergyPromoButton onOpen={on.onOpenEnergySupply} />
      <span className="grow" />
      <ChannelHeaderButton
        label={chatUnread ? '打开聊天，有未读消息' : '打开聊天'}
        active={chatOpen}
        unread={chatUnread && !chatOpen}
        onClick={on.onToggleChat}
      >
        <ChatIcon />
      </ChannelHeaderButton>
      <InviteShareModal {...place} targetType="voice_room" open={inviting} onClose={() => setInviting(false)} />
      <EditRoomDialog
        {...room}
        roomId={roomId}
        open={editing}
        onClose={() => setEditing(false)}
        onSaved={(edits) => applySavedRoomEdits(roomId, edits)}
      />
    </header>
  );
}
