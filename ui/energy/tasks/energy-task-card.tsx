/*
 * Draws one daily task with its icon, name, reward and a single button. The status sets the
 * button's label and look, while the meaning of a press is left to the parent, which gets the task
 * and the button's centre.
 */
import type { MouseEvent } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { EnergyIcon } from '../energy-icon.tsx';
import { stationImage } from '../images.ts';
import type { ShownTask } from './daily-task.ts';

/**
 * Needs an entry for each status of `ShownTask`, as the button looks its label up here.
 */
const LABELS = { claimable: '领取', todo: '去完成', done: '已完成' };

interface EnergyTaskCardProps {
  task: ShownTask;
  /**
   * Set by the parent for all cards while it shows default tasks; `running` concerns just the card
   * whose claim is under way.
   */
  disabled: boolean;
  running: boolean;
  onAction: (task: ShownTask, buttonCentre: { x: number; y: number }) => void;
}

export function EnergyTaskCard({ task, disabled, running, onAction }: EnergyTaskCardProps) {
  const claimable = task.status === 'claimable';
  const act = ({ currentTarget }: MouseEvent) => {
    // `currentTarget` is the button, even if the press hit something inside it. A button at x 100,
    // y 200 that is 80 wide and 28 high gives the centre 140, 214.
    const { x, y, width, height } = currentTarget.getBoundingClientRect();
    onAction(task, { x: x + width / 2, y: y + height / 2 });
  };
  // `whitespace-pre-line` keeps the line breaks written into the default names. An icon that
  // cannot be shown gives way to the login icon.
  return (
    <li
      className={`flex h-45 w-44 shrink-0 flex-col items-center rounded-m bg-raised/70 px-2 py-3 ${claimable ? 'bg-linear-to-b from-accent-soft inset-ring inset-ring-accent/35' : ''}`}
    >
      <Picture
        src={task.icon}
        fallback={stationImage('icon-task-login.svg')}
        loading="eager"
        className="size-12.5 shrink-0 object-contain"
      />
      <div className="grid min-h-0 max-w-full grow place-items-center">
        <p className="line-clamp-2 text-center text-note leading-4.5 break-keep whitespace-pre-line">{task.name}</p>
      </div>
      <p className="mb-1.5 flex items-center gap-1 font-semibold text-warning tabular-nums">
        +{task.reward}
        <EnergyIcon kind="energy-dot" />
      </p>
      <Button
        size="s"
        round
        look={claimable ? 'primary' : 'plain'}
        disabled={disabled || running || task.status === 'done'}
        ignoreDoubleClick
        onClick={act}
        className={`w-21.5 ${claimable ? 'enabled:shadow-[0_0_12px_rgb(0_211_221/0.45)]' : ''}`}
      >
        {running ? '处理中' : LABELS[task.status]}
      </Button>
    </li>
  );
}
