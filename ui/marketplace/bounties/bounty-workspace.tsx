import { PlainView } from '../../kit/display/plain-view.tsx';

export interface BountyWorkspaceProps {
  viewerId?: string;
  onOpen: (row: { id: number }) => Promise<void>;
}

export function BountyWorkspace(_: BountyWorkspaceProps) {
  return <PlainView title="我的悬赏" />;
}
