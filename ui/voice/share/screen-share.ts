import { debug } from '../../kit/debug.ts';
import { type Disposables, disposables } from '../../kit/disposables.ts';
import { withTimeOut } from '../../kit/flow.ts';
import type { VoiceDeps } from '../deps.ts';
import { isMac } from '../rtc/adapter.ts';
import { captureDesktop, stopTracks } from '../rtc/capture-desktop.ts';
import { TRTC_CUSTOM_CMD_SHARE_STOPPED } from '../rtc/formats.ts';
import type { Connection } from '../session/connection.ts';
import type { Microphone } from '../session/microphone.ts';
import type { VoiceStore } from '../session/state.ts';
import type { ScreenShareOptions } from '../voice.ts';
import { captureSize, shareProfile } from './share-profile.ts';

type ShareDeps = Pick<VoiceDeps, 'rtc' | 'notices' | 'devices' | 'desktop' | 'page' | 'clock'>;

/** The publish timeout: the SDK retries for as long as the server doesn't respond. */
const PUBLISH_WAIT = 20_000;

/** The current client. */
interface Client {
  connection: Connection;
  microphone: Microphone;
}

interface Share {
  options: ScreenShareOptions;
  owned: Disposables;
  /** Desktop shell only. In a browser the SDK captures by itself, and the capture ends with its client. */
  capture?: MediaStream;
  /** Unpublishes the share from the current client. */
  withdraw?: () => void;
}

/** The user's own shared screen. A running share outlives a change of client; one that is still starting doesn't. */
export class ScreenShare {
  readonly #deps: ShareDeps;
  readonly #state: VoiceStore;
  #client?: Client;
  #share?: Share;
  #withdrawn = Promise.resolve();

  constructor(deps: ShareDeps, state: VoiceStore) {
    this.#deps = deps;
    this.#state = state;
  }

  /** A start superseded by a stop, a leave or another source releases its resources, and doesn't reject. */
  async start(wanted: ScreenShareOptions): Promise<void> {
    const client = this.#client;
    if (!client) throw new Error('未连接语音房间');
    // A share is invisible until published, so the user may choose again meanwhile; the later choice wins.
    if (this.#share?.options.sourceId && !this.#state.get().screenSharing) this.end();
    if (this.#share) throw new Error('已经在屏幕共享中');
    const options = { ...wanted, shareAudio: wanted.shareAudio && !isMac };
    const share: Share = { options, owned: disposables() };
    this.#share = share;
    try {
      await this.#capture(share);
      if (!share.owned.disposed) await this.#publish(share, client);
    } catch (error) {
      if (share.owned.disposed) return;
      this.end();
      throw error;
    }
    if (share.owned.disposed) return;
    this.#state.patch({ screenSharing: true, screenProfile: options });
  }

  /** Completes when the client is ready for another share. */
  async stop(): Promise<void> {
    this.end();
    await this.#client?.connection.until(() => this.#withdrawn).catch(debug);
  }

  async notifyStopped(): Promise<void> {
    const userId = this.#state.ownId;
    if (userId) await this.#deps.rtc.sendCustomMessage(TRTC_CUSTOM_CMD_SHARE_STOPPED, { userId });
  }

  /** Releases the capture at once, without notifying the room. */
  end(): void {
    const share = this.#share;
    this.#share = undefined;
    share?.owned.dispose();
    this.#state.patch({ screenSharing: false, screenProfile: null });
  }

  onPublishState(state: string, reason: string | undefined): void {
    if (state === 'stopped' && reason !== 'api-call' && this.#share?.withdraw) this.#breakOff(reason);
  }

  /** Called when a new client has entered the room: republishes the running share. */
  resume(connection: Connection, microphone: Microphone): void {
    const client = { connection, microphone };
    this.#client = client;
    const share = this.#share;
    if (!share) return;
    if (share.capture?.getVideoTracks()[0]?.readyState !== 'live') {
      this.#breakOff();
      return;
    }
    this.#publishAgain(share, client).catch((error) => {
      if (connection.over || share.owned.disposed) return;
      console.error('[TRTC] 恢复屏幕共享失败:', error);
      this.#breakOff();
    });
  }

  /** Called before the client is destroyed. */
  suspend(): void {
    if (!this.#client) return;
    this.#client = undefined;
    if (this.#state.get().screenSharing) this.#share?.withdraw?.();
    else this.end();
    this.#withdrawn = Promise.resolve();
  }

  /** Called when the connection is lost. */
  interrupt(): void {
    if (this.#share) this.#breakOff('timeout');
  }

  async #capture(share: Share): Promise<void> {
    const { desktop, devices, page } = this.#deps;
    const { sourceId, frameRate, shareAudio: withAudio } = share.options;
    if (!desktop.ipc || !sourceId) return;
    const size = captureSize(share.options, page.screen);
    const capture = await captureDesktop(devices, { sourceId, ...size, frameRate, withAudio });
    share.owned.add(() => stopTracks(capture));
    const [video] = capture.getVideoTracks();
    if (!video) throw new Error('未拿到屏幕共享视频 track');
    // The shared window was closed.
    share.owned.listen(video, 'ended', () => this.end());
    share.capture = capture;
  }

  async #publish(share: Share, { connection, microphone }: Client): Promise<void> {
    const { rtc, page, clock } = this.#deps;
    const { options, owned } = share;
    const profile = shareProfile(options, page.screen);
    const withdrawn = this.#withdrawn;
    // Each client gets cloned tracks, since it may stop them when it is destroyed.
    const copy = share.capture?.clone();
    share.withdraw = owned.add(() => {
      share.withdraw = undefined;
      this.#withdrawn = rtc.stopScreenShare().then(() => microphone.dismissSharedSound());
      if (copy) stopTracks(copy);
    });
    const audioTrack = options.shareAudio ? copy?.getAudioTracks()[0] : undefined;
    const source = copy
      ? { videoTrack: copy.getVideoTracks()[0], ...(audioTrack && { audioTrack }) }
      : { systemAudio: options.shareAudio };
    const publish = async () => {
      await withdrawn;
      if (options.shareAudio) await microphone.admitSharedSound();
      if (!owned.disposed) await connection.until(() => rtc.startScreenShare({ ...source, profile }));
    };
    // No timeout for the browser's picker, which waits for the user.
    await (copy ? withTimeOut(PUBLISH_WAIT, publish, clock) : publish());
  }

  /** The new client has its own track, so the local tile must switch to it. */
  async #publishAgain(share: Share, client: Client): Promise<void> {
    await this.#publish(share, client);
    this.#state.countShareStream(this.#state.ownId);
  }

  #breakOff(reason?: string): void {
    this.end();
    void this.notifyStopped();
    const text = reason === 'timeout' ? '网络异常，屏幕共享已中断，请检查网络后重试' : '屏幕共享异常中断，请稍后重试';
    this.#deps.notices.toast('error', text);
  }
}
