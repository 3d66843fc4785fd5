import { clamp } from '../../kit/clamp.ts';
import { debug } from '../../kit/debug.ts';
import { serialLane } from '../../kit/flow.ts';
import type { RoomAdapter } from '../rtc/adapter.ts';
import type { Connection } from './connection.ts';
import type { VoiceStore } from './state.ts';

export const percent = (volume: number) => clamp(Math.round(volume), 0, 100);

/** A client in its room, and whether it plays remote audio. */
interface Listener {
  connection: Connection;
  lane: ReturnType<typeof serialLane>;
  hears: boolean;
}

/**
 * Playback of remote users. The user's mutes and volumes last while they stay in one room, and are reapplied to each
 * new client.
 */
export class Playback {
  readonly #rtc: RoomAdapter;
  readonly #state: VoiceStore;
  /** Users who were muted or unmuted individually: in the SDK a per-user setting wins over the one for all. */
  readonly #singled = new Set<string>();
  #listener?: Listener;
  #device = '';

  constructor(rtc: RoomAdapter, state: VoiceStore) {
    this.#rtc = rtc;
    this.#state = state;
  }

  /** Applies every choice to a client that has just entered. */
  async begin(connection: Connection): Promise<void> {
    const listener = { connection, lane: serialLane(), hears: true };
    this.#listener = listener;
    void this.setDevice(this.#device);
    await listener.lane(() => this.#apply(listener));
  }

  /** Resets all mutes and volumes, for another room. */
  forget(): void {
    this.#listener = undefined;
    this.#singled.clear();
  }

  /** Takes effect at once, even without a client. Rejects and rolls back only if the current client refuses. */
  async turn(speakerOn: boolean): Promise<void> {
    this.#state.patch({ speakerOn });
    this.#state.refreshParticipant(this.#state.ownId);
    const listener = this.#listener;
    await listener?.lane(() =>
      this.#apply(listener).catch((error) => {
        if (listener.connection.over) return;
        this.#state.patch({ speakerOn: listener.hears });
        this.#state.refreshParticipant(this.#state.ownId);
        throw error;
      }),
    );
  }

  setVolume(volume: number): void {
    this.#state.patch({ speakerVolume: percent(volume) });
    if (this.#state.get().speakerOn) this.#applyVolumes();
  }

  setUserVolume(userId: string, volume: number): void {
    if (!userId) return;
    this.#state.patch({ userVolumes: new Map(this.#state.get().userVolumes).set(userId, percent(volume)) });
    this.#rtc.setRemoteAudioVolume(userId, percent(volume));
  }

  async toggleMute(userId: string): Promise<void> {
    if (!userId) return;
    const remoteMutedIds = new Set(this.#state.get().remoteMutedIds);
    if (!remoteMutedIds.delete(userId)) remoteMutedIds.add(userId);
    this.#state.patch({ remoteMutedIds });
    this.#singled.add(userId);
    await this.#applyMute(userId);
  }

  /** Restores the settings of a user who rejoins. */
  userEntered(userId: string): void {
    const volume = this.#state.get().userVolumes.get(userId);
    if (volume !== undefined) this.#rtc.setRemoteAudioVolume(userId, volume);
    if (this.#singled.has(userId)) void this.#applyMute(userId);
  }

  /** Deferred until the SDK is loaded for a room: nothing plays before. An empty id is the system default. */
  async setDevice(deviceId: string): Promise<void> {
    // The SDK starts on the default device, so 'default' is only needed to switch back to it.
    const output = deviceId || (this.#device && 'default');
    this.#device = deviceId;
    if (output && this.#rtc.loaded) await this.#rtc.setSpeakerDevice(output).catch(() => {});
  }

  /** Per-user settings come last: muting or unmuting all overrides them. */
  async #apply(listener: Listener): Promise<void> {
    const { connection } = listener;
    const { speakerOn } = this.#state.get();
    if (speakerOn !== listener.hears) await connection.until(() => this.#rtc.muteAllRemote(!speakerOn));
    listener.hears = speakerOn;
    if (connection.over) return;
    if (speakerOn) this.#applyVolumes();
    for (const userId of this.#singled) await connection.until(() => this.#applyMute(userId));
  }

  /** A failure for one user doesn't keep the others from being muted. */
  async #applyMute(userId: string): Promise<void> {
    const { speakerOn, remoteMutedIds } = this.#state.get();
    await this.#rtc.muteRemoteAudio(userId, !speakerOn || remoteMutedIds.has(userId)).catch(debug);
  }

  #applyVolumes(): void {
    const { speakerVolume, userVolumes } = this.#state.get();
    this.#rtc.setAllRemoteAudioVolume(speakerVolume);
    for (const [userId, volume] of userVolumes) this.#rtc.setRemoteAudioVolume(userId, volume);
  }
}
