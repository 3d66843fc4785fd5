import { type ReactNode, useRef, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { PasswordPrompt } from './password-prompt.tsx';
import { type TeamRoom, takeRoomSeat } from './team-room.ts';

interface RoomJoinSteps {
  /** Joins the room's voice and shows it. Resolves to whether that succeeded, and reports its own failures. */
  enter: (room: TeamRoom) => Promise<boolean>;
  /** Called when a join without a password is refused. A wrong password is shown in the prompt. */
  onRefused?: (error: unknown) => void;
}

/**
 * Joins a team-up room: asks for the password if needed, takes a seat, then calls `enter`. A newly taken seat is
 * released if entering fails. `join` is stable, never rejects and runs once at a time. `const [join, passwordPrompt] =
 * useRoomJoin({ enter });`
 */
export function useRoomJoin({
  enter,
  onRefused,
}: RoomJoinSteps): [join: (room: TeamRoom) => Promise<void>, passwordPrompt: ReactNode] {
  const [locked, setLocked] = useState<TeamRoom>();
  const joining = useRef(false);
  const isShown = useIsOpen(true);

  const enterSeated = useStable(async (room: TeamRoom, giveBack?: () => Promise<void>) => {
    // A late response must not open the microphone after the user has left the screen.
    if (!(isShown() && (await enter(room)))) await giveBack?.();
  });

  const join = useStable(async (room: TeamRoom) => {
    if (!room.id || joining.current) return;
    if (!room.joined && room.is_private && !room.verified) return setLocked(room);
    joining.current = true;
    try {
      await enterSeated(room, room.joined ? undefined : await takeRoomSeat(room.id));
    } catch (error) {
      onRefused?.(error);
    } finally {
      joining.current = false;
    }
  });

  const unlock = async (room: TeamRoom, password: string) => {
    const giveBack = await takeRoomSeat(room.id, password);
    return { enter: () => void enterSeated(room, giveBack), giveUp: () => void giveBack() };
  };

  const prompt = <PasswordPrompt locked={locked} onClose={() => setLocked(undefined)} unlock={unlock} />;
  return [join, prompt];
}
