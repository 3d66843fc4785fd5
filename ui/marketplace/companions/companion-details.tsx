import { PlainView } from '../../kit/display/plain-view.tsx';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import type { BookingSelection, CompanionPerson } from '../../service/companion/companion-person.ts';

export interface CompanionDetailsProps {
  person: CompanionPerson;
  /** With whom the chat pane talks. */
  chatUserId?: string;
  /** Its `game` is an id of `person.games`. */
  initialSelection?: BookingSelection;
  /** Creates the order, which the panel then takes to payment. */
  onSubmit: (selection: BookingSelection) => Promise<CompanionOrder>;
  /** The viewer is this companion. */
  isOwner?: boolean;
  onManage?: () => void;
}

export function CompanionDetails({ person }: CompanionDetailsProps) {
  return <PlainView title={person.name} />;
}
