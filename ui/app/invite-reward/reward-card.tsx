/*
 * Renders one invite reward as a list item, so it belongs inside a list. The tag appears only for
 * a reward with a label, and `pointsText` writes the amount, giving `+0` for zero or less.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { pointsText, type Reward } from './rewards.ts';

export function RewardCard({ label, description, points }: Reward) {
  return (
    <li className="relative flex h-[108px] flex-col justify-end bg-[url(/images/invite-reward/card.svg)] bg-cover p-3.5">
      {label && (
        <Tag tone="warning" className="absolute top-3.5 left-3.5">
          {label}
        </Tag>
      )}
      <Picture
        src="/images/energy-supply/icon-energy-coin.svg"
        className="absolute top-1 right-1.5 size-10 rotate-16"
      />
      <b className="text-title text-[#ffc65c] tabular-nums">能量 {pointsText(points)}</b>
      <span className="text-hint text-text/75">{description}</span>
    </li>
  );
}
