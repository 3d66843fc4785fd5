import { PlainDialog } from '../kit/layers/plain-dialog.tsx';
import type { Game } from '../service/game.ts';

export interface CreateRoomDialogProps {
  open: boolean;
  onClose: () => void;
  guildId?: string;
  /** The game that is chosen when the dialog opens. */
  gameId?: number;
  /** The game can't be changed, and the room goes to `guildId`. */
  lockGameSelection?: boolean;
  /** The games offered, each with its official guild; the whole catalogue when there are none. */
  gameOptions?: readonly (Game & { guild_id?: string })[];
  onSuccess?: (roomId: string, roomName: string | undefined, guildId: string | undefined) => unknown;
}

export function CreateRoomDialog({ open, onClose }: CreateRoomDialogProps) {
  return open ? <PlainDialog title="创建房间" onClose={onClose} /> : null;
}
