/*
 * Shows a floating bar with save and reset buttons, and animates it in and out.
 * `UnsavedChangesBar` turns `visible` into a list of one entry or none for `useLeaving`, and draws
 * a `Bar` for each entry it returns. Resetting goes through a confirmation dialog; saving doesn't.
 */
import { useState } from 'react';
import { InfoIcon } from '../display/icons.ts';
import { ConfirmDialog } from '../layers/confirm-dialog.tsx';
import { useLeaving } from '../layers/leaving.ts';
import { Button } from './button.tsx';

interface UnsavedChangesBarProps {
  visible: boolean;
  /** Called on every click: the caller must guard against saving twice. */
  onSave: () => unknown;
  onReset: () => void;
  message?: string;
  /** Positions the bar: `absolute inset-x-5 bottom-11`. */
  className?: string;
}

/** A spring of stiffness 400, damping 18 and mass 0.6, sampled over 400 ms. */
const SPRING = 'linear(0, 0.35, 0.81, 1.06, 1.1, 1.06, 1.01, 0.99, 0.99, 1, 1)';

/** Floats over a form that has unsaved changes. */
export function UnsavedChangesBar({ visible, ...bar }: UnsavedChangesBarProps) {
  // The 400 matches the `duration-400` transition in `Bar`, so the two must change together. The
  // constant id gives the bar a stable key.
  return useLeaving(visible ? [{ id: 'bar' }] : [], 400).map(({ item, leaving }) => (
    <Bar key={item.id} {...bar} visible={!leaving} />
  ));
}

/**
 * While it leaves, the bar is `inert`, so its buttons can't be pressed during the fade.
 */
function Bar({ visible, onSave, onReset, message = '注意，你没有保存更改', className = '' }: UnsavedChangesBarProps) {
  const [asking, setAsking] = useState(false);
  // Runs once the dialog is confirmed. If `onReset` throws, the dialog stays open.
  const reset = () => {
    onReset();
    setAsking(false);
  };
  return (
    <div
      inert={!visible}
      style={{ transitionTimingFunction: SPRING }}
      className={`z-10 flex items-center gap-2 rounded-m bg-window py-2.5 pr-2.5 pl-4 shadow-float transition-[translate,opacity] duration-400 starting:translate-y-5 starting:opacity-0 ${visible ? '' : 'translate-y-5 opacity-0'} ${className}`}
    >
      <InfoIcon className="text-warning" />
      <p role="status" className="min-w-0 grow truncate">
        {message}
      </p>
      <Button look="ghost" onClick={() => setAsking(true)}>
        重置
      </Button>
      <Button look="primary" onClick={() => void onSave()}>
        保存
      </Button>
      <ConfirmDialog
        open={asking}
        title="重置确认"
        content="确定要放弃所有未保存的更改吗？"
        confirmText="确认重置"
        onClose={() => setAsking(false)}
        onConfirm={reset}
      />
    </div>
  );
}
