// Host mode in a voice channel: tracks who holds a mic seat, and mutes or unmutes the user accordingly.
import { type QueryClient, QueryObserver } from '@tanstack/react-query';
import { disposables } from '../../kit/disposables.ts';
import { textOf } from '../../kit/record.ts';
import { sameParts } from '../../kit/same-parts.ts';
import type { Observable } from '../../kit/store.ts';
import { parseVoiceCustomMessage } from '../../messaging/formats/voice-control.ts';
import type { IMMessage } from '../../messaging/session/sdk.ts';
import { getErrorMessage } from '../../service/client.ts';
import { parseVoiceStageState, type VoiceStageState } from '../../service/guild/voice-stage.ts';
import type { VoiceContextValue } from '../../voice/voice.ts';

const FREE = parseVoiceStageState(undefined);

export interface StagePlace {
  guildId: string;
  channelId: string;
  userId: string;
}

interface ChannelStageDeps {
  voice: Observable<VoiceContextValue>;
  cache: QueryClient;
  /** Both requests return the stage in the service's raw format. */
  readStage(): Promise<unknown>;
  requestSeat(onSeat: boolean): Promise<unknown>;
  showNotice(text: string): void;
}

export interface ChannelStage extends Observable<VoiceStageState> {
  /** Fetches the stage and enforces its rules on the microphone until the returned function is called. */
  start(): () => void;
  takeMicSeat(): Promise<void>;
  leaveMicSeat(): Promise<void>;
  /** Applies the control messages received in the channel's chat group. */
  applyVoiceStageMessages(messages: readonly IMMessage[]): void;
}

export function createChannelStage({ guildId, channelId, userId }: StagePlace, deps: ChannelStageDeps): ChannelStage {
  const { voice, cache, showNotice } = deps;
  const queryKey = ['voice-stage-state', guildId, channelId];
  const query = new QueryObserver(cache, {
    queryKey,
    queryFn: async () => parseVoiceStageState(await deps.readStage()),
    enabled: guildId !== '' && channelId !== '',
    staleTime: 5000,
    meta: { silent: true },
  });
  // Pushed updates go into the cache too: otherwise a reopened view would mute a speaker based on a stale stage.
  const get = () => cache.getQueryData<VoiceStageState>(queryKey) ?? FREE;
  const replace = (record: unknown) => cache.setQueryData(queryKey, parseVoiceStageState(record));
  const isConnectedHere = () => voice.get().connected && voice.get().channelId === channelId;

  let seatRequested = false;
  /** The inputs of the last run, so that a volume reading or a failed mute doesn't run the rules again. */
  let judged: unknown[] = [];

  function applyRules() {
    const stage = get();
    const { micOn, micWanted, forceMute } = voice.get();
    const facts = [stage, isConnectedHere(), micOn, micWanted];
    if (sameParts(facts, judged)) return;
    judged = facts;
    if (stage.mode !== 'host' || !isConnectedHere()) return;

    if (!stage.seats.has(userId)) {
      // Also mute while the microphone is still opening (`micWanted`), so that no audio leaks in between.
      if (!micOn && !micWanted) return;
      forceMute(true).catch((error) => console.error('[VoiceChannelView] 主持人模式未上麦静音失败:', error));
    } else if (seatRequested) {
      seatRequested = false;
      void openOnSeat();
    }
  }

  async function openOnSeat() {
    let isOpen = voice.get().micOn;
    try {
      isOpen ||= await voice.get().forceMute(false);
    } catch (error) {
      console.error('[VoiceChannelView] 上麦后开启麦克风失败:', error);
    }
    showNotice(isOpen ? '已上麦，麦克风已开启' : '已上麦，请手动打开麦克风');
  }

  return {
    get,
    subscribe: (listener) => query.subscribe(listener),

    start() {
      const owned = disposables();
      let wasHere = isConnectedHere();
      // No server mute arrived while another screen was shown.
      if (wasHere) voice.get().renewPresence();
      owned.add(query.subscribe(applyRules));
      owned.add(
        voice.subscribe(() => {
          const hasJoined = !wasHere && isConnectedHere();
          wasHere = isConnectedHere();
          // A seat request doesn't carry over to a later join.
          if (!wasHere) seatRequested = false;
          // No stage updates arrive while the user is outside the channel.
          if (hasJoined) void query.refetch();
          applyRules();
        }),
      );
      applyRules();
      return owned.dispose;
    },

    async takeMicSeat() {
      if (!isConnectedHere()) return showNotice('请先加入语音频道');
      if (!userId || !guildId) return;
      seatRequested = true;
      try {
        replace(await deps.requestSeat(true));
      } catch (error) {
        seatRequested = false;
        showNotice(getErrorMessage(error, '上麦失败'));
      }
    },

    async leaveMicSeat() {
      if (!userId || !guildId) return;
      seatRequested = false;
      try {
        replace(await deps.requestSeat(false));
        if (isConnectedHere()) await voice.get().forceMute(true);
        showNotice('已下麦');
      } catch (error) {
        showNotice(getErrorMessage(error, '下麦失败'));
      }
    },

    applyVoiceStageMessages(messages) {
      const names = (given: unknown, id: string) => [id, ''].includes(textOf(given));
      for (const { msg_type, data } of messages.flatMap((message) => parseVoiceCustomMessage(message) ?? [])) {
        const isAboutUser = userId !== '' && textOf(data.user_id) === userId;
        if (msg_type === 'voice.stage_state') {
          if (names(data.guild_id, guildId) && names(data.channel_id, channelId)) replace(data);
        } else if (msg_type === 'voice.server_mute' && isAboutUser) {
          voice.get().setServerMuted(Boolean(data.muted));
          // Lifting a server mute doesn't lift the user's own mute.
          if (data.muted || !voice.get().manualMute) void voice.get().forceMute(Boolean(data.muted));
        } else if (msg_type === 'voice.server_deaf' && isAboutUser) {
          void voice.get().forceDeaf(Boolean(data.deafened));
        }
      }
    },
  };
}
