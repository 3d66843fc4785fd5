/*
 * Binds the stage of one channel to React. The stage is built from the three ids, the voice
 * source, the query client and two service calls, then started in an effect and returned for the
 * caller to subscribe to.
 */
import { useEffect, useMemo } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { answerOf } from '../../service/client.ts';
import {
  getApiGuildsByIdChannelsByCidVoiceStage,
  patchApiGuildsByIdChannelsByCidVoiceStageSeat,
} from '../../service/operations/guilds.ts';
import { queryClient } from '../../service/query-client.ts';
import { useVoiceSource } from '../../voice/react/use-voice.ts';
import { type ChannelStage, createChannelStage, type StagePlace } from './channel-stage.ts';

/** The stage of the shown channel, recreated when the channel changes. */
export function useChannelStage({ guildId, channelId, userId }: StagePlace, say: (text: string) => void): ChannelStage {
  const voice = useVoiceSource();
  // The memo below depends on this function, so a changed identity would replace the stage and
  // start it anew.
  const showNotice = useStable(say);
  const stage = useMemo(() => {
    const path = { id: guildId, cid: channelId };
    return createChannelStage(
      { guildId, channelId, userId },
      {
        voice,
        showNotice,
        cache: queryClient,
        readStage: () => answerOf(getApiGuildsByIdChannelsByCidVoiceStage({ path })),
        requestSeat: (on_seat) => answerOf(patchApiGuildsByIdChannelsByCidVoiceStageSeat({ path, body: { on_seat } })),
      },
    );
  }, [guildId, channelId, userId, voice, showNotice]);
  // What `start` returns becomes the effect's cleanup, which React runs before a replacement stage
  // starts and on unmount.
  useEffect(() => stage.start(), [stage]);
  return stage;
}
