/*
 * Keeps icon, label and amount on one line; the icon is sized in em and so follows the font size
 * of the text.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { pointsText } from './rewards.ts';

/** An amount of energy points with the coin icon. */
export function Energy({ points, className = '' }: { points: number; className?: string }) {
  return (
    <span className={`flex items-center gap-1 whitespace-nowrap text-warning tabular-nums ${className}`}>
      <Picture src="/images/energy-supply/icon-energy-coin.svg" className="size-[1.2em]" />
      能量 {pointsText(points)}
    </span>
  );
}
