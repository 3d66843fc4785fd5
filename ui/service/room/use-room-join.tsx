import { type ReactNode, useRef, useState } from 'react';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { PasswordPrompt } from './password-prompt.tsx';
import { type TeamRoom, takeRoomSeat } from './team-room.ts';

interface RoomJoinSteps {
  /** Joins the room's voice and shows it. Answers whether the user got in, and tells of its own failures. */
  enter: (room: TeamRoom) => Promise<boolean>;
  /** The service refused a join without password. A wrong password is told in the prompt. */
  onRefused?: (error: unknown) => void;
}

/**
 * The way into a team-up room: the password where one is needed, the seat, then `enter`. A seat that the click took is
 * given back when the user doesn't get in. `join` keeps its identity, never fails and runs once at a time.
 * `const [join, passwordPrompt] = useRoomJoin({ enter });`
 */
export function useRoomJoin({
  enter,
  onRefused,
}: RoomJoinSteps): [join: (room: TeamRoom) => Promise<void>, passwordPrompt: ReactNode] {
  const [locked, setLocked] = useState<TeamRoom>();
  const joining = useRef(false);
  const isShown = useIsOpen(true);

  const enterSeated = useStable(async (room: TeamRoom, giveBack?: () => Promise<void>) => {
    // A seat that comes after the user has left the screen must not open their microphone.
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
