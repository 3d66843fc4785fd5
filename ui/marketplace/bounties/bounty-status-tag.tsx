import { Tag } from '../../kit/display/tag.tsx';
import { bountyStatusPresentation } from '../../service/companion/bounty-rules.ts';

const TONES = { pending: 'warning', active: 'accent', completed: 'success', closed: 'quiet' } as const;

export function BountyStatusTag({ status }: { status: number }) {
  const { label, tone } = bountyStatusPresentation(status);
  return <Tag tone={TONES[tone]}>{label}</Tag>;
}
