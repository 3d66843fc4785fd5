import { Activity, useState } from 'react';
import { Chips } from '../../kit/controls/chips.tsx';
import { CreditCenter } from '../credit/credit-center.tsx';
import { BountyAppliedList, type BountyAppliedListProps } from './own-lists/bounty-applied-list.tsx';
import { BountyPublishedList } from './own-lists/bounty-published-list.tsx';

const VIEWS = [
  { value: 'applied', label: '我报名的' },
  { value: 'published', label: '我发布的' },
  { value: 'credit', label: '信用中心' },
];

/** A hidden list keeps its tab and page, and fetches nothing. */
export function BountyWorkspace({ viewerId, onOpen }: BountyAppliedListProps) {
  const [view, setView] = useState('applied');
  return (
    <div className="flex min-h-full flex-col gap-4">
      <Chips label="我的悬赏视图" chips={VIEWS} value={view} onChange={setView} />
      <Activity mode={view === 'applied' ? 'visible' : 'hidden'}>
        <BountyAppliedList viewerId={viewerId} onOpen={onOpen} />
      </Activity>
      <Activity mode={view === 'published' ? 'visible' : 'hidden'}>
        <BountyPublishedList viewerId={viewerId} />
      </Activity>
      {view === 'credit' && <CreditCenter />}
    </div>
  );
}
