import { BountiesPane } from './bounties-pane.tsx';
import { CompanionsPane } from './companions-pane.tsx';

export interface ComradeServicesProps {
  kind: 'companions' | 'bounties';
  /** False while another tab is shown: no queries run and dialogs close. */
  active?: boolean;
  /** A companion or bounty that a link asks to open; the callback fires once the request is handled. */
  requestedCoachId?: number;
  onRequestedCoachHandled?: (id: number) => void;
  requestedBountyId?: number;
  onRequestedBountyHandled?: (id: number) => void;
}

/** The marketplace on the discover page. */
export function ComradeServices({ kind, active = true, ...links }: ComradeServicesProps) {
  return kind === 'companions' ? (
    <CompanionsPane
      active={active}
      requestedId={links.requestedCoachId}
      onRequestHandled={links.onRequestedCoachHandled}
    />
  ) : (
    <BountiesPane
      active={active}
      requestedId={links.requestedBountyId}
      onRequestHandled={links.onRequestedBountyHandled}
    />
  );
}
