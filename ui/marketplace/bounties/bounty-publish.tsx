import { PlainView } from '../../kit/display/plain-view.tsx';
import type { NewBounty } from './bounty-requests.ts';

export interface BountyPublishProps {
  viewerId?: string;
  onPublish: (bounty: NewBounty) => Promise<void>;
  onClose: () => void;
}

export function BountyPublish(_: BountyPublishProps) {
  return <PlainView title="发布悬赏" />;
}
