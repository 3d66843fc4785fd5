// A page with fifty people in a voice channel. Four talk at a time, with a change of speaker every second.
import { memo } from 'react';
import { createRoot } from 'react-dom/client';
import type { TRTC } from 'trtc-sdk-v5';
import { systemClock } from '../../ui/kit/flow.ts';
import { getVoicePrefs } from '../../ui/service/preferences/voice-prefs.ts';
import { VoiceEngine } from '../../ui/voice/engine.ts';
import type { VoiceParticipant } from '../../ui/voice/participants.ts';
import { useVoice, VoiceContext } from '../../ui/voice/react/use-voice.ts';
import { RoomAdapter } from '../../ui/voice/rtc/adapter.ts';

/**
 * The ids "1" to "50" serve as the member ids of the service and as the user ids in the client's
 * events, which is how the two are matched.
 */
const people: VoiceParticipant[] = Array.from({ length: 50 }, (_, place) => ({
  id: String(place + 1),
  name: `队友 ${place + 1}`,
  avatar: '',
  connectedAt: place + 1,
}));

/**
 * Stands in for the SDK's client. It keeps one handler for a name, so a later one replaces the
 * earlier, and `tell` does nothing for a name without a handler.
 */
const client = {
  handlers: new Map<string, (event: object) => void>(),
  on: (name: string, handler: (event: object) => void) => client.handlers.set(name, handler),
  tell: (name: string, event: object) => client.handlers.get(name)?.(event),
  async enterRoom() {
    for (const { id } of people) client.tell('REMOTE_USER_ENTER', { userId: id });
  },
  enableAudioVolumeEvaluation(interval: number) {
    let readings = 0;
    setInterval(() => {
      // Time is derived from the number of readings, not from a clock: at an interval of 200 ms,
      // readings 0 to 4 belong to turn 0 and reading 5 starts turn 1.
      const turn = Math.floor((readings++ * interval) / 1000);
      // Turn 0 has places 0 to 3 talking and turn 1 has places 1 to 4, so each turn silences one
      // person and starts another. The 5000 is a multiple of 50, so it shifts nobody, but it keeps
      // the remainder from going negative: place 0 in turn 1 gives 4999 % 50 = 49, which is
      // silent.
      const talks = (place: number) => (place - turn + 5000) % people.length < 4;
      client.tell('AUDIO_VOLUME', {
        result: people.map(({ id }, place) => ({ userId: id, volume: talks(place) ? 20 + Math.random() * 60 : 0 })),
      });
    }, interval);
  },
};
/** A stub whose unlisted methods are async no-ops. It has no `then`, or it would count as a promise. */
const anything = <T extends object>(known: object): T =>
  new Proxy(known, {
    get: (target, name) => (name === 'then' ? undefined : (Reflect.get(target, name) ?? (async () => {}))),
  }) as T;
/**
 * Any event constant reads as its own name, which is the key that `tell` looks up.
 */
const names = new Proxy({}, { get: (_, name) => name });

const engine = new VoiceEngine({
  rtc: new RoomAdapter(async () => anything<typeof TRTC>({ EVENT: names, create: () => anything(client) })),
  service: anything({ members: async () => people }),
  credentials: anything({
    ensureUserSig: async () => ({ sig: { sdk_app_id: 1, user_id: 'me', user_sig: '', expire_seconds: 0 } }),
  }),
  notices: anything({}),
  prefs: { getVoicePrefs, applyVoicePrefs() {}, onVoicePrefsReloaded: () => () => {} },
  storage: anything({}),
  page: window,
  devices: undefined,
  desktop: {},
  clock: systemClock,
});

const count = { drawn: 0, changed: 0 };
const speaking = new Map<string, boolean>();
engine.subscribe(() => {
  for (const { id, isSpeaking = false } of engine.get().participants) {
    // The first sight of a person counts as a change, since undefined differs from false. Readers
    // should therefore compare two later counts.
    if (speaking.get(id) !== isSpeaking) count.changed += 1;
    speaking.set(id, isSpeaking);
  }
});

/**
 * `memo` skips a row whose `one` is still the same object. A participant object that is replaced
 * without need therefore shows up as an extra draw.
 */
const Row = memo(({ one }: { one: VoiceParticipant }) => {
  count.drawn += 1;
  return <li style={{ outline: one.isSpeaking ? '2px solid #00d3dd' : '' }}>{one.name}</li>;
});

function List() {
  const participants = useVoice((voice) => voice.participants);
  return participants.map((one) => <Row key={one.id} one={one} />);
}

engine.start();
createRoot(document.body).render(
  <VoiceContext value={engine}>
    <List />
  </VoiceContext>,
);
void engine.get().joinVoice('guild', 'channel', '大厅');
// A module's variables aren't global, so the benchmark could not read the counts by name
// otherwise. It is the same object, so later increments are visible.
Object.assign(globalThis, { count });
