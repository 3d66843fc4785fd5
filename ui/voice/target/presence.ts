import { type Disposables, disposables } from '../../kit/disposables.ts';
import { type Clock, oneMore } from '../../kit/flow.ts';
import { mergeMembers } from '../participants.ts';
import { isRoomChannel, type VoicePlace } from '../rtc/formats.ts';
import type { VoiceStore } from '../session/state.ts';
import type { RemoteUser } from '../voice.ts';
import { isNotInChannel, type VoiceService } from './service.ts';

const PING_EVERY = 25_000;
const MEMBERS_EVERY = 15_000;

/** Keeps the service and the window in sync while the user is connected: pings, members, mute state. */
export class Presence {
  /** The service has dropped the user. */
  onDropped = () => {};
  /** Called before each request for a channel's members; the result is called with the user's own server mute. */
  expectListedMute = () => (_muted: boolean) => {};

  readonly #service: VoiceService;
  readonly #state: VoiceStore;
  readonly #clock: Clock;
  #place = '';
  #visit?: Disposables;
  #refresh = async () => {};
  #report = async () => {};
  #remoteUsers: readonly RemoteUser[] = [];
  /** Users who left during a member request, so that the stale response doesn't add them back. */
  readonly #gone = new Set<string>();
  #heard = '';

  constructor({ service, clock }: { service: VoiceService; clock: Clock }, state: VoiceStore) {
    this.#service = service;
    this.#clock = clock;
    this.#state = state;
  }

  /** Follows the state until the returned function is called. */
  follow(): () => void {
    const stop = this.#state.subscribe(() => this.#look());
    return () => {
      stop();
      this.#visit?.dispose();
      this.#place = '';
    };
  }

  /** Refetches the members and reports the mute state again, in case updates were missed. */
  renew(): void {
    void this.#refresh();
    void this.#report();
  }

  #look(): void {
    const { connected, guildId, channelId, remoteUsers, micOn, speakerOn } = this.#state.get();
    const place = connected && guildId && channelId ? `${guildId}/${channelId}` : '';
    if (place !== this.#place) {
      this.#place = place;
      this.#visit?.dispose();
      this.#remoteUsers = remoteUsers;
      this.#heard = '';
      if (guildId && channelId && place) this.#arrive({ guildId, channelId });
    }
    if (!place) return;
    if (remoteUsers !== this.#remoteUsers) this.#compare(remoteUsers);
    const heard = `${micOn} ${speakerOn}`;
    if (heard === this.#heard) return;
    this.#heard = heard;
    void this.#report();
  }

  #arrive(target: VoicePlace): void {
    const visit = disposables();
    this.#visit = visit;
    const isRoom = isRoomChannel(target.channelId);

    const ping = () =>
      this.#service.ping(target).catch((error) => {
        // Other failures are ignored: the next ping or the RTC room will reveal a real problem.
        if (!visit.disposed && isNotInChannel(error)) this.onDropped();
      });

    this.#refresh = oneMore(async () => {
      this.#gone.clear();
      const followMute = this.expectListedMute();
      const fresh = await this.#service.members(target).catch(() => undefined);
      if (!fresh || visit.disposed) return;
      const own = isRoom ? undefined : fresh.find(({ id }) => id === this.#state.ownId);
      if (own) followMute(Boolean(own.serverMute));
      const members = fresh.filter(({ id }) => id && !this.#gone.has(id));
      const inRoom = new Set(this.#state.get().remoteUsers.map(({ userId }) => userId));
      const { participants } = this.#state.get();
      this.#state.setParticipants(isRoom ? members : mergeMembers(members, participants, inRoom));
    });

    this.#report = oneMore(async () => {
      const { micOn, speakerOn } = this.#state.get();
      if (visit.disposed) return;
      await this.#service
        .report(target, { self_mute: !micOn, self_deaf: !speakerOn })
        .catch((error) => console.warn('[VoiceChannel] 麦克风/扬声器状态上报失败:', error));
    });

    void this.#refresh();
    if (isRoom) return;
    void ping();
    visit.add(this.#clock.every(PING_EVERY, ping));
    visit.add(this.#clock.every(MEMBERS_EVERY, () => void this.#refresh()));
  }

  #compare(remoteUsers: readonly RemoteUser[]): void {
    const before = new Set(this.#remoteUsers.map(({ userId }) => userId));
    const now = new Set(remoteUsers.map(({ userId }) => userId));
    this.#remoteUsers = remoteUsers;
    const gone = [...before].filter((id) => !now.has(id));
    if (gone.length > 0) {
      for (const id of gone) this.#gone.add(id);
      const { participants } = this.#state.get();
      this.#state.setParticipants(participants.filter(({ id }) => !gone.includes(id)));
    }
    if ([...now].some((id) => !before.has(id))) void this.#refresh();
  }
}
