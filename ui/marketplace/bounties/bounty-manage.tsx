import { PlainView } from '../../kit/display/plain-view.tsx';

export interface BountyManageProps {
  taskId: number;
  viewerId?: string;
  onClose: () => void;
}

export function BountyManage(_: BountyManageProps) {
  return <PlainView title="管理悬赏" />;
}
