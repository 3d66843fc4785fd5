import { Tag } from '../../kit/display/tag.tsx';
import { bountyStatusPresentation } from '../../service/companion/bounty-rules.ts';

const TONES = { pending: 'warning', active: 'accent', completed: 'success', closed: 'quiet' } as const;

export function BountyStatusTag({ status, label }: { status: number; label?: string }) {
  const presentation = bountyStatusPresentation(status);
  return <Tag tone={TONES[presentation.tone]}>{label ?? presentation.label}</Tag>;
}
