/*
 * Shows the user's verification state as a round button that leads to the next step. `FACES` gives
 * each state its text, colours and step. A state without a step disables the button, so `onVerify`
 * is called only for users who still have something to do.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ShieldCheckIcon } from '../../kit/display/icons.ts';
import type { UniversityVerificationState } from './standing.ts';

interface UniversityVerificationButtonProps {
  state: UniversityVerificationState;
  displayName: string;
  onVerify: (step: 'real-name' | 'chsi') => void;
}

const FACES = {
  verified: { text: '已认证', look: 'bg-accent-soft text-accent', step: undefined },
  pending: { text: '认证审核中', look: 'bg-warning/15 text-warning', step: undefined },
  'real-name-complete': { text: '待高校认证·继续认证 ›', look: 'bg-accent text-on-accent', step: 'chsi' },
  unverified: { text: '未认证·去认证 ›', look: 'bg-accent text-on-accent', step: 'real-name' },
} as const;

export function UniversityVerificationButton({ state, displayName, onVerify }: UniversityVerificationButtonProps) {
  const { text, look, step } = FACES[state];
  // Set only for a verified user with a name. It is also the button's title, since the visible
  // text may be cut off.
  const named = state === 'verified' && displayName ? `${displayName} · ${text}` : undefined;
  return (
    <Button
      size="s"
      round
      title={named}
      disabled={!step}
      onClick={() => step && onVerify(step)}
      className={`h-8 max-w-55 px-3.5 disabled:opacity-100 ${look}`}
    >
      {state === 'verified' && <ShieldCheckIcon />}
      <span className="truncate">{named ?? text}</span>
    </Button>
  );
}
