import { clamp } from '../../kit/clamp.ts';
import { Chips } from '../../kit/controls/chips.tsx';
import { asNumber } from '../../kit/record.ts';

export function Stars({ score }: { score: number | undefined }) {
  const full = clamp(Math.round(asNumber(score) ?? 0), 0, 5);
  return (
    <span role="img" aria-label={`${full} 星`} className="tracking-wider whitespace-nowrap text-warning">
      {'★'.repeat(full)}
      <span className="text-faint">{'☆'.repeat(5 - full)}</span>
    </span>
  );
}

const SCORES = ['1', '2', '3', '4', '5'].map((value) => ({ value, label: `${value} 星` }));

export function ScorePicker({ score, onChange }: { score: number; onChange: (score: number) => void }) {
  return <Chips label="评分" chips={SCORES} value={String(score)} onChange={(value) => onChange(Number(value))} />;
}
