import { type ReactNode, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { PasswordPrompt } from './password-prompt.tsx';
import type { GiveBack } from './room-seats.ts';
import { type TeamRoom, takeRoomSeat } from './team-room.ts';

interface RoomJoinSteps {
  /** Joins the room's voice and shows it. Resolves to whether that succeeded, and reports its own failures. */
  enter: (room: TeamRoom) => Promise<boolean>;
  /** Called when a join without a password is refused. A wrong password is shown in the prompt. */
  onRefused?: (error: unknown) => void;
}

const keepSeat: GiveBack = async () => {};

/**
 * Joins a team-up room: asks for the password if needed, takes a seat, then calls `enter`. A newly taken seat is
 * released if entering fails. If the user asks for anything else while waiting for the seat, `enter` isn't called.
 * `join` is stable and never rejects. `const [join, passwordPrompt] = useRoomJoin({ enter });`
 */
export function useRoomJoin({
  enter,
  onRefused,
}: RoomJoinSteps): [join: (room: TeamRoom) => Promise<void>, passwordPrompt: ReactNode] {
  const [locked, setLocked] = useState<TeamRoom>();
  const isShown = useIsOpen(true);

  const enterSeated = useStable(async (room: TeamRoom, giveBack?: GiveBack) => {
    // A late response must not open the microphone after the user has left the screen.
    if (giveBack && !(isShown() && (await enter(room)))) await giveBack();
  });

  const join = useStable(async (room: TeamRoom) => {
    if (!room.id) return;
    if (!room.joined && room.is_private && !room.verified) return setLocked(room);
    try {
      await enterSeated(room, room.joined ? keepSeat : await takeRoomSeat(room.id));
    } catch (error) {
      onRefused?.(error);
    }
  });

  const unlock = async (room: TeamRoom, password: string) => {
    const giveBack = await takeRoomSeat(room.id, password);
    return giveBack && { enter: () => void enterSeated(room, giveBack), giveUp: () => void giveBack() };
  };

  const prompt = <PasswordPrompt locked={locked} onClose={() => setLocked(undefined)} unlock={unlock} />;
  return [join, prompt];
}
