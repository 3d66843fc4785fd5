import { PlainView } from '../../kit/display/plain-view.tsx';
import type { BountyTask } from './bounty.ts';

export interface BountyApplyFormProps {
  task: BountyTask;
  onApply: (message: string) => Promise<void>;
  onClose: () => void;
}

export function BountyApplyForm(_: BountyApplyFormProps) {
  return <PlainView title="报名任务" />;
}
