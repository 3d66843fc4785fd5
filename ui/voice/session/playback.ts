import { debug } from '../../kit/debug.ts';
import { serialLane } from '../../kit/flow.ts';
import type { RoomAdapter } from '../rtc/adapter.ts';
import type { VoiceStore } from './state.ts';

export const percent = (volume: number) => Math.min(100, Math.max(0, Math.round(volume)));

/** What the user hears of the others. The choices for single users last as long as the stay in one room. */
export class Playback {
  readonly #rtc: RoomAdapter;
  readonly #state: VoiceStore;
  readonly #userVolumes = new Map<string, number>();
  /** Everybody whom the user muted or unmuted: the SDK prefers what was said of one user to what was said of all. */
  readonly #singled = new Set<string>();
  #lane = serialLane();
  #volume = 100;
  #device = '';

  constructor(rtc: RoomAdapter, state: VoiceStore) {
    this.#rtc = rtc;
    this.#state = state;
  }

  /** Tells a new client all of it. */
  async begin(): Promise<void> {
    this.#lane = serialLane();
    await this.setDevice(this.#device);
    if (!this.#state.get().speakerOn) await this.#rtc.muteAllRemote(true);
    await this.#applyChoices();
  }

  /** Back to hearing everybody, for another room. */
  forget(): void {
    this.#lane = serialLane();
    this.#userVolumes.clear();
    this.#singled.clear();
  }

  turn(on: boolean): Promise<void> {
    const lane = this.#lane;
    return lane(async () => {
      await this.#rtc.muteAllRemote(!on);
      // Another client by now, which was told the state as it stood.
      if (lane !== this.#lane) return;
      this.#state.patch({ speakerOn: on });
      await this.#applyChoices();
    });
  }

  setVolume(volume: number): void {
    this.#volume = percent(volume);
    if (this.#state.get().speakerOn) this.#applyVolumes();
  }

  setUserVolume(userId: string, volume: number): void {
    if (!userId) return;
    this.#userVolumes.set(userId, percent(volume));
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

  /** Someone who comes back is heard as before. */
  userEntered(userId: string): void {
    const volume = this.#userVolumes.get(userId);
    if (volume !== undefined) this.#rtc.setRemoteAudioVolume(userId, volume);
    if (this.#singled.has(userId)) void this.#applyMute(userId);
  }

  /** Waits until the SDK is loaded for a room: nobody is heard before. The empty text changes nothing. */
  async setDevice(deviceId: string): Promise<void> {
    this.#device = deviceId;
    if (deviceId && this.#rtc.loaded) await this.#rtc.setSpeakerDevice(deviceId).catch(() => {});
  }

  /** One that fails doesn't keep the others from being muted. */
  async #applyMute(userId: string): Promise<void> {
    const { speakerOn, remoteMutedIds } = this.#state.get();
    await this.#rtc.muteRemoteAudio(userId, !speakerOn || remoteMutedIds.has(userId)).catch(debug);
  }

  #applyVolumes(): void {
    this.#rtc.setAllRemoteAudioVolume(this.#volume);
    for (const [userId, volume] of this.#userVolumes) this.#rtc.setRemoteAudioVolume(userId, volume);
  }

  /** After each word about all users, which overrides what was said of single ones. */
  async #applyChoices(): Promise<void> {
    if (this.#state.get().speakerOn) this.#applyVolumes();
    for (const userId of this.#singled) await this.#applyMute(userId);
  }
}
