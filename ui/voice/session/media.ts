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

/** The media besides voice: background music, and local and remote screen shares. */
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
    this.share.resume(connection, microphone);
  }

  /** Called before the client is destroyed; another may follow. */
  suspend(): void {
    this.music.suspend();
    this.share.suspend();
    this.remoteShares.suspend();
  }

  /** Called when the connection is lost: no later client may resume media that the user believes has ended. */
  interrupt(): void {
    void this.music.stop();
    this.share.interrupt();
  }

  /** Called when the user leaves the room. */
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
      // A user may only end their own share.
      if (cmdId === TRTC_CUSTOM_CMD_SHARE_STOPPED && userId === sender) this.remoteShares.stopped(sender);
    },
  };
}
