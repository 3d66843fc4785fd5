import { useEffect, useState } from 'react';
import { type Turn, Turns } from '../../kit/flow.ts';
import { useTimeout } from '../../kit/hooks/use-timeout.ts';
import { type CompanionProfile, companionError } from '../../service/companion/companion.ts';
import type { BookingSelection, CompanionPerson } from '../../service/companion/companion-person.ts';
import type { BountyTask } from '../bounties/bounty.ts';
import { BOUNTY_FADE_MS } from '../parts/companion-dialog.tsx';
import { useVoiceRoomEntered } from '../parts/use-voice-room-entered.ts';

export type CompanionView =
  | { type: 'my-orders' | 'join' | 'dashboard' }
  | { type: 'application'; profile: CompanionProfile }
  | { type: 'person'; person: CompanionPerson; ordering?: boolean; selection?: BookingSelection };

export type BountyView = { type: 'my-bounties' | 'publish' } | { type: 'task' | 'manage' | 'apply'; task: BountyTask };

export type ServiceDialogView = CompanionView | BountyView;

interface LoadedView<View> {
  /** Returns the view to open, or undefined if it has handled the request in another way. */
  load(turn: Turn): Promise<View | undefined>;
  onOpened?(): void;
  /** Called after the error was put into the message line. */
  onFailed?(): void;
  /** Aborting discards the result. */
  signal?: AbortSignal;
}

const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** The one open view of a pane, and the pane's message line. If two views are loading, the later request wins. */
export function useDialogHub<View extends ServiceDialogView>({ active, fades }: { active: boolean; fades?: boolean }) {
  const [turns] = useState(() => new Turns());
  const [shown, setShown] = useState<{ view: View; closing?: boolean }>();
  const [message, setMessage] = useState('');
  if (!active && shown) setShown(undefined);

  // Cancel pending loads when the user leaves the pane, so that no view opens late.
  useEffect(() => (active ? () => turns.end() : undefined), [active, turns]);
  useVoiceRoomEntered(() => setShown(undefined));
  useTimeout(() => setShown(undefined), shown?.closing ? BOUNTY_FADE_MS : undefined, shown);

  const open = (view: View) => {
    turns.end();
    setShown({ view });
  };

  const close = () => {
    turns.end();
    if (!fades || prefersStillness()) setShown(undefined);
    else setShown((now) => (!now || now.closing ? now : { ...now, closing: true }));
  };

  const openLoaded = async ({ load, onOpened, onFailed, signal }: LoadedView<View>) => {
    const turn = turns.next();
    const isDropped = () => turn.stale || signal?.aborted;
    setMessage('');
    try {
      const view = await load(turn);
      if (isDropped() || !view) return;
      open(view);
      onOpened?.();
    } catch (error) {
      if (isDropped()) return;
      setMessage(companionError(error));
      onFailed?.();
    }
  };

  return { view: shown?.view, closing: shown?.closing, message, setMessage, open, openLoaded, close, turns };
}

export type DialogHub<View extends ServiceDialogView> = ReturnType<typeof useDialogHub<View>>;
