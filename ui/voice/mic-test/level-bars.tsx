import { classes } from '../../kit/classes.ts';
import { type Observable, useStore } from '../../kit/store.ts';

const BARS = Array.from({ length: 31 }, (_, place) => place);

/** Silence lights none, and the last bar stays dark even at the full level. */
export const litBars = (level: number): number => BARS.filter((place) => place / 30 < level).length;

/** A level from 0 to 1 as 31 bars, 366 px wide. Re-renders only when the number of lit bars changes. */
export function LevelBars({ level, className }: { level: Observable<number>; className?: string }) {
  const lit = useStore(level, litBars);
  return (
    <div role="img" aria-label="麦克风输入音量" className={classes('flex gap-1.5', className)}>
      {BARS.map((place) => (
        <span
          key={place}
          className={`h-7 w-1.5 shrink-0 rounded-full ${place < lit ? 'bg-accent forced-colors:bg-[Highlight]' : 'bg-hover forced-colors:bg-[GrayText]'}`}
        />
      ))}
    </div>
  );
}
