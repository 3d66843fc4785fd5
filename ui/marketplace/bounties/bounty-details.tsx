import { PlainView } from '../../kit/display/plain-view.tsx';
import type { BountyTask } from './bounty.ts';

export interface BountyDetailsProps {
  task: BountyTask;
  viewerId?: string;
  applyError: string;
  onApply: () => void;
  onClose: () => void;
}

export function BountyDetails(_: BountyDetailsProps) {
  return <PlainView title="任务详情" />;
}
