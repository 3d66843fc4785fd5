// The members of each voice channel of a guild: polled, and pushed by the service as they change.
import { disposables } from '../../kit/disposables.ts';
import { type Clock, oneMore, systemClock, type Turn, Turns, withTimeOut } from '../../kit/flow.ts';
import { readRecord, recordsOf } from '../../kit/record.ts';
import { sameParts } from '../../kit/same-parts.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { isFromService } from '../../messaging/formats/voice-control.ts';
import type { IMSession } from '../../messaging/session/im-session.ts';
import { type IMMessage, TYPES } from '../../messaging/session/sdk.ts';
import { readVoiceMember, type VoiceMember } from '../../service/guild/voice-member.ts';
import { sortVoiceParticipants, toParticipant, type VoiceParticipant } from '../../voice/participants.ts';
import { hashToRoomId } from '../../voice/rtc/formats.ts';

const ASK_EVERY = 15_000;
/** Requests are sequential, so a hanging one blocks the other channels until this timeout. */
const ANSWER_WITHIN = 10_000;
/** How long a large guild's responses are batched before they are shown. */
const LAND_EVERY = 500;

/** By channel id; a missing entry means not loaded yet, an undefined one that the request failed. */
export type VoiceMembers = ReadonlyMap<string, readonly VoiceParticipant[] | undefined>;

/** The full member list of one channel, as the service broadcasts it to the guild. */
interface VoiceMembersUpdate {
  channel_id: string;
  members: VoiceMember[];
  /** Grows with every change; 0 when the list came without one. */
  snapshot_version: number;
}

/** All guilds share fifty groups of the chat cloud. */
export const guildVoiceBroadcastGroup = (guildId: string) => `gv_${hashToRoomId(guildId) % 50}`;

/** Preserves object identity for unchanged members, and for the whole map if nothing changed. */
function withMembers(all: VoiceMembers, id: string, listed: readonly VoiceMember[] | undefined): VoiceMembers {
  if (!listed) return all.has(id) ? all : new Map(all).set(id, undefined);
  const before = all.get(id);
  const known = new Map(before?.map((one) => [one.id, one]));
  const next = sortVoiceParticipants(listed.map(toParticipant).filter((one) => one.id)).map((one) => {
    const old = known.get(one.id);
    return old && sameParts(old, one) ? old : one;
  });
  return before && sameParts(before, next) ? all : new Map(all).set(id, next);
}

interface GuildVoiceDeps {
  /** Fetches a channel's members. */
  read: (channelId: string, signal: AbortSignal) => Promise<VoiceMember[] | null>;
  im: Pick<IMSession, 'getIM' | 'onIMReady' | 'onIMEvent' | 'readiness'>;
  page?: Document;
  clock?: Clock;
}

export interface GuildVoice extends Observable<VoiceMembers> {
  /** Sets the guild's voice channels, and drops the members of all others. */
  setChannels(ids: readonly string[]): void;
  /** Refetches all channels sequentially. */
  refresh(): void;
  refreshChannel(id: string): Promise<void>;
  /** Polls and listens for updates until the returned function is called. */
  start(): () => void;
}

export function createGuildVoice(guildId: string, deps: GuildVoiceDeps): GuildVoice {
  const { read, im, page = document, clock = systemClock } = deps;
  const group = guildVoiceBroadcastGroup(guildId);
  const members = createStore<VoiceMembers>(new Map());
  const versions = new Map<string, number>();
  /** Per channel: a pushed update makes the response to any earlier request stale. */
  const turns = new Map<string, Turns>();
  let channels: readonly string[] = [];
  let owned = disposables();
  let stopAsking = () => {};

  const turnFor = (id: string) => {
    const known = turns.get(id) ?? new Turns();
    turns.set(id, known);
    return known.next();
  };

  /** Responses waiting to be applied as a batch: applying each separately would shift the layout each time. */
  const answers: { id: string; turn: Turn; listed?: VoiceMember[] }[] = [];
  function land() {
    const fresh = answers.splice(0).filter(({ id, turn }) => !turn.stale && !owned.disposed && channels.includes(id));
    members.set((all) => fresh.reduce((next, { id, listed }) => withMembers(next, id, listed), all));
  }

  async function ask(id: string) {
    const turn = turnFor(id);
    let listed: VoiceMember[] | undefined;
    try {
      listed = recordsOf(await withTimeOut(ANSWER_WITHIN, (signal) => read(id, signal), clock));
    } catch (error) {
      console.warn('[voice] 拉取频道成员失败，保留上次成员列表:', id, error);
    }
    answers.push({ id, turn, listed });
  }

  const pollVoiceChannelMembers = oneMore(async () => {
    const asked = channels;
    let landed = clock.now();
    for (const id of asked) {
      await ask(id);
      if (owned.disposed || asked !== channels) return;
      if (clock.now() - landed < LAND_EVERY) continue;
      land();
      landed = clock.now();
    }
    land();
  });
  const refresh = () => void pollVoiceChannelMembers();

  function updateIn(message: IMMessage): VoiceMembersUpdate | undefined {
    const { type, to, payload } = message;
    if (type !== TYPES.MSG_CUSTOM || to !== group) return undefined;
    const news = readRecord(payload?.data);
    if (news?.msg_type !== 'voice.members_update' || news.guild_id !== guildId || !news.channel_id) return undefined;
    // Any member can post to the group.
    if (!isFromService(message, news.msg_type)) return undefined;
    const version = Number(news.snapshot_version);
    return {
      channel_id: String(news.channel_id),
      members: recordsOf(news.members).map(readVoiceMember),
      snapshot_version: Number.isSafeInteger(version) && version > 0 ? version : 0,
    };
  }

  function hear(messages: readonly IMMessage[]) {
    let next = members.get();
    let heard = false;
    for (const update of messages.flatMap((message) => updateIn(message) ?? [])) {
      const { channel_id: id, snapshot_version: version } = update;
      const last = versions.get(id) ?? 0;
      if (last > 0 && version <= last) continue;
      if (version > 0) versions.set(id, version);
      turnFor(id);
      next = withMembers(next, id, update.members);
      heard = true;
    }
    members.set(next);
    if (heard && !page.hidden) refresh();
  }

  async function joinBroadcast() {
    try {
      const answer = await im.getIM()?.joinGroup({ groupID: group });
      console.info('[voice] joinGroup 成功:', group, answer?.data.status);
    } catch (error) {
      // Only logged: a user who is already in the group still receives the updates.
      console.warn('[voice] joinGroup 失败:', group, error);
    }
  }

  return {
    get: members.get,
    subscribe: members.subscribe,
    refresh,
    async refreshChannel(id) {
      await ask(id);
      land();
    },

    setChannels(ids) {
      if (sameParts(ids, channels)) return;
      channels = ids;
      members.set((all) => new Map([...all].filter(([id]) => ids.includes(id))));
      stopAsking();
      if (ids.length === 0) return;
      stopAsking = owned.add(clock.every(ASK_EVERY, () => page.hidden || refresh()));
      refresh();
    },

    start() {
      owned = disposables();
      owned.listen(page, 'visibilitychange', () => page.hidden || refresh());
      owned.add(im.onIMReady(() => void joinBroadcast()));
      owned.add(im.readiness.subscribe(() => im.readiness.get() && refresh()));
      owned.add(im.onIMEvent('MESSAGE_RECEIVED', hear));
      return owned.dispose;
    },
  };
}
