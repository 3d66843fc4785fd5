import { PlainView } from '../../kit/display/plain-view.tsx';

export interface ComradeServicesProps {
  kind: 'companions' | 'bounties';
  /** False while another tab is shown: no queries run and dialogs close. */
  active?: boolean;
  /** A companion or bounty to open, as a link asks; reported back once it is dealt with. */
  requestedCoachId?: number;
  onRequestedCoachHandled?: (id: number) => void;
  requestedBountyId?: number;
  onRequestedBountyHandled?: (id: number) => void;
}

export function ComradeServices({ kind }: ComradeServicesProps) {
  return <PlainView title={kind === 'companions' ? '陪玩服务' : '任务悬赏'} />;
}
