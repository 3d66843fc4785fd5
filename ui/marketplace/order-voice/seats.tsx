/*
 * Draws the two seats of an order's voice room, the viewer first and the other party second.
 * Identity comes from the session and the peer contact, while microphone and speech state come
 * from a selection on the voice store. Seats turns these into plain flags and hands them to Seat,
 * which has no state of its own and shows them through data attributes and one status text. Speech
 * and mute flags are masked by the matching presence flag, so an absent person appears as neither
 * speaking nor muted.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { avatarUrl, DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { useUser } from '../../service/session/current-user.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import type { OrderContact } from '../orders/order-buttons.tsx';
import type { OrderRole } from '../orders/order-queries.ts';

interface SeatsProps {
  inRoom: boolean;
  peerInVoice: boolean;
  peer: OrderContact | undefined;
  /** The viewer's role; undefined until the order has loaded. */
  role: OrderRole | undefined;
}

/** The viewer and the other party. Only this component re-renders when either speaks. */
export function Seats({ inRoom, peerInVoice, peer, role }: SeatsProps) {
  const { data: user } = useUser();
  const { micOn, localSpeaking, peerSpeaks, peerMuted } = useVoice(({ micOn, localSpeaking, participants }) => {
    // Participant ids are strings, so the contact's user_id is converted before comparing. Without
    // a match both peer values are undefined, and Boolean() below makes them false.
    const other = participants.find(({ id }) => id === String(peer?.user_id));
    return { micOn, localSpeaking, peerSpeaks: other?.isSpeaking, peerMuted: other?.isMuted };
  });
  // Each pair is the viewer's label, then the peer's: a coach sees "陪玩 · 我" beside "用户". Until the
  // role is known, neutral words avoid showing the wrong role.
  const [own, other] = role === 'coach' ? ['陪玩', '用户'] : role === 'user' ? ['用户', '陪玩'] : ['我', '对方'];
  return (
    <div className="grid max-h-80 min-h-48 grow grid-cols-2 gap-3">
      <Seat
        number="01"
        label={`${own} · 我`}
        name={user?.nickname || '我'}
        avatar={user?.avatar}
        joined={inRoom}
        speaking={inRoom && micOn && localSpeaking}
        muted={inRoom && !micOn}
      />
      <Seat
        number="02"
        label={other}
        name={peer?.nickname || '对方'}
        avatar={peer?.avatar}
        joined={peerInVoice}
        speaking={peerInVoice && Boolean(peerSpeaks)}
        muted={peerInVoice && Boolean(peerMuted)}
      />
    </div>
  );
}

interface SeatProps {
  number: string;
  label: string;
  name: string;
  avatar: string | undefined;
  joined: boolean;
  speaking: boolean;
  muted: boolean;
}

/**
 * Bar heights in pixels, halved while nobody speaks in the seat, so 16 becomes 8. They also serve
 * as React keys and must stay distinct.
 */
const WAVE = [6, 11, 16, 12, 7];

/**
 * The status text takes the first that holds: speaking, muted, joined, waiting. A seat flagged as
 * both speaking and muted therefore reads as speaking.
 */
function Seat({ number, label, name, avatar, joined, speaking, muted }: SeatProps) {
  return (
    <div
      data-joined={joined}
      data-speaking={speaking}
      className="group relative flex min-w-0 flex-col items-center justify-center rounded-l bg-raised p-4 data-[joined=false]:bg-panel"
    >
      <p className="absolute inset-x-4 top-3 flex justify-between text-hint text-muted">
        <span>{label}</span>
        <span className="text-faint tabular-nums">{number}</span>
      </p>
      <div className="relative rounded-full p-1 ring-2 ring-transparent transition-shadow group-data-[speaking=true]:ring-success forced-colors:group-data-[speaking=true]:outline-2">
        <Picture
          src={avatarUrl(avatar)}
          fallback={DEFAULT_USER_AVATAR}
          className="size-20 rounded-full object-cover transition-opacity group-data-[joined=false]:opacity-45"
        />
        <span
          className={`absolute right-1 bottom-1 size-5 rounded-full border-3 ${joined ? 'border-raised bg-success' : 'border-panel bg-faint'}`}
        />
      </div>
      <b title={name} className="mt-2 max-w-full truncate text-lead font-semibold">
        {name}
      </b>
      <p className="flex items-center gap-2 text-note text-muted group-data-[speaking=true]:text-success">
        <span className="flex h-4 items-center gap-0.5">
          {WAVE.map((height) => (
            <span
              key={height}
              style={{ height: speaking ? height : height / 2 }}
              className="w-0.5 rounded-full bg-current transition-[height]"
            />
          ))}
        </span>
        {speaking ? '正在说话' : muted ? '麦克风已静音' : joined ? '已加入房间' : '等待加入'}
      </p>
    </div>
  );
}
