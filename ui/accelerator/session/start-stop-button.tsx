import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { BoltIcon, StopIcon } from '../../kit/display/icons.ts';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { useStore } from '../../kit/store.ts';
import type { AcceleratorScreenStatus, AcceleratorSession } from './accelerator-session.ts';
import { elapsedText } from './remaining-time.ts';

const SIZE = 'h-13 w-56 text-title';

interface StartStopButtonProps {
  session: AcceleratorSession;
  status: AcceleratorScreenStatus;
  canStart: boolean;
}

const Elapsed = ({ session }: { session: AcceleratorSession }) => useStore(session.time.elapsed, elapsedText);

function StopAccelerationDialog(props: { open: boolean; onClose: () => void; onStop: () => void }) {
  return (
    <ConfirmDialog
      open={props.open}
      onClose={props.onClose}
      onConfirm={() => {
        props.onStop();
        props.onClose();
      }}
      title="停止加速"
      content="停止加速后，将导致您加速中的游戏中断连接，是否继续？"
      confirmText="停止加速"
    />
  );
}

export function StartStopButton({ session, status, canStart }: StartStopButtonProps) {
  const startInFlight = useStore(session, (state) => state.startInFlight);
  const [asking, setAsking] = useState(false);
  // The run may end by itself while the confirmation is open.
  if (asking && status !== 'running') setAsking(false);
  return (
    <>
      {status === 'starting' ? (
        <div
          role="status"
          className={`${SIZE} relative grid place-items-center overflow-hidden rounded-full bg-accent-soft font-semibold text-accent inset-ring inset-ring-accent/50`}
        >
          <span className="accelerator-sweep absolute inset-y-0 left-0 w-2/5 bg-linear-to-r from-transparent via-accent/35 to-transparent" />
          <span className="animate-pulse">加速中...</span>
        </div>
      ) : status === 'running' ? (
        <Button
          size="l"
          round
          title="停止加速"
          onClick={() => setAsking(true)}
          className={`${SIZE} bg-accent-soft text-accent tabular-nums inset-ring`}
        >
          <StopIcon className="fill-current" />
          <Elapsed session={session} />
        </Button>
      ) : (
        <Button
          look="primary"
          size="l"
          round
          disabled={!canStart}
          busy={startInFlight}
          onClick={() => void session.startAcceleration()}
          className={SIZE}
        >
          <BoltIcon />
          开始加速
        </Button>
      )}
      <StopAccelerationDialog open={asking} onClose={() => setAsking(false)} onStop={session.stopAcceleration} />
    </>
  );
}
