import { PlainView } from '../../kit/display/plain-view.tsx';
import type { CompanionProfile } from '../../service/companion/companion.ts';

export interface CompanionApplicationStatusProps {
  profile: CompanionProfile;
  onClose: () => void;
}

export function CompanionApplicationStatus(_: CompanionApplicationStatusProps) {
  return <PlainView title="入驻进度" />;
}
