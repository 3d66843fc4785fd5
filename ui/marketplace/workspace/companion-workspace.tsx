import { PlainView } from '../../kit/display/plain-view.tsx';

export interface CompanionWorkspaceProps {
  onClose: () => void;
}

export function CompanionWorkspace(_: CompanionWorkspaceProps) {
  return <PlainView title="陪玩后台" />;
}
