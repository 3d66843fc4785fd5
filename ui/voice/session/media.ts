import type { VoiceDeps } from '../deps.ts';
import { Music } from '../music/music.ts';
import type { TRTCCallbacks } from '../rtc/adapter.ts';
import {
  TRTC_CUSTOM_CMD_BGM_STATE,
  TRTC_CUSTOM_CMD_BGM_STATE_REQUEST,
  TRTC_CUSTOM_CMD_SHARE_STOPPED,
} from '../rtc/formats.ts';
import { RemoteShares } from '../share/remote-shares.ts';
import { ScreenShare } from '../share/screen-share.ts';
import type { Connection } from './connection.ts';
import type { Microphone } from './microphone.ts';
import type { VoiceStore } from './state.ts';

export type MediaDeps = Pick<VoiceDeps, 'rtc' | 'notices' | 'devices' | 'desktop' | 'page' | 'clock'>;

/** What travels beside the voices: music and shared screens, the user's and the others'. */
export class Media {
  readonly music: Music;
  readonly share: ScreenShare;
  readonly remoteShares: RemoteShares;
  readonly #state: VoiceStore;

  constructor(deps: MediaDeps, state: VoiceStore) {
    this.music = new Music(deps, state);
    this.share = new ScreenShare(deps, state);
    this.remoteShares = new RemoteShares(deps.clock, state);
    this.#state = state;
  }

  /** A client has entered the room. */
  resume(connection: Connection, microphone: Microphone): void {
    this.music.resume(microphone);
    this.share.resume(connection);
  }

  /** The client is about to be let go; another may follow. */
  suspend(): void {
    this.music.suspend();
    this.share.suspend();
    this.remoteShares.suspend();
  }

  /** No client follows for now. When one does, it must not send what the user believes to be long over. */
  giveUp(): void {
    this.music.end();
    this.share.expire();
  }

  /** The stay in the room is over. */
  end(): void {
    this.suspend();
    this.music.end();
    this.share.end();
    this.remoteShares.end();
  }

  readonly callbacks: TRTCCallbacks = {
    onRemoteVideoAvailable: (userId, type) => type === 'sub' && this.remoteShares.available(userId),
    onRemoteVideoUnavailable: (userId, type) => type === 'sub' && this.remoteShares.unavailable(userId),
    onScreenShareStopped: () => this.share.end(),
    onScreenSharePublishState: (state, reason) => this.share.onPublishState(state, reason),
    onCustomMessage: (cmdId, payload, sender) => {
      const { userId, playing } = Object(payload);
      if (cmdId === TRTC_CUSTOM_CMD_BGM_STATE) this.#state.mark('isPlayingBgm', sender, playing === true);
      if (cmdId === TRTC_CUSTOM_CMD_BGM_STATE_REQUEST && this.#state.get().bgmOn) this.music.announce();
      // Each may only end their own share.
      if (cmdId === TRTC_CUSTOM_CMD_SHARE_STOPPED && userId === sender) this.remoteShares.stopped(sender);
    },
  };
}
