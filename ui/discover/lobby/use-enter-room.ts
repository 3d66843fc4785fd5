import { useRouter } from '../../kit/router.ts';
import { getErrorMessage } from '../../service/client.ts';
import { buildChannelTabPath } from '../../service/guild/channel-path.ts';
import type { TeamRoom } from '../../service/room/team-room.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useVoiceSource } from '../../voice/react/use-voice.ts';
import { isVoiceSwitchCancelled } from '../../voice/voice.ts';

/** Joins the voice of a room in which the user has a seat, then shows the room. Returns whether the join succeeded. */
export function useEnterRoom(): (room: TeamRoom) => Promise<boolean> {
  const router = useRouter();
  const voice = useVoiceSource();
  return async ({ id, guild_id, room_name }) => {
    if (!id || !guild_id) {
      toast('error', '房间信息异常，无法加入');
      return false;
    }
    try {
      await voice.get().joinVoice(String(guild_id), id, room_name || '开黑房');
    } catch (error) {
      if (!isVoiceSwitchCancelled(error)) toast('error', getErrorMessage(error, '加入房间失败'));
      return false;
    }
    // Don't navigate if the user left the page while connecting.
    if (router.get().pattern === '/discover') void router.push(buildChannelTabPath(String(guild_id), id, {}));
    return true;
  };
}
