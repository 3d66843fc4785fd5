/*
 * Draws the milestone bar with a marker, reward and state text for each milestone. `filled` and
 * `at` are both fractions of the same width, so the fill ends under the centre of the last reached
 * marker. It calculates no progress itself.
 */
import { CheckIcon } from '../../kit/display/icons.ts';
import { Energy } from './energy.tsx';
import type { Progress } from './rewards.ts';

/** 732 units wide; each milestone is positioned by its `at` value. */
export function MilestoneBar({ milestones, filled }: Progress) {
  // With the usual three milestones `at` is 103/732, 404/732 and 705/732. Only the last, about
  // 0.963, passes the 0.9 test and has its reward shifted. The positions differ even where counts
  // repeat, which makes `at` usable as the key.
  return (
    <div className="relative h-23">
      <div className="absolute inset-x-0 top-8 h-2 rounded-full bg-hover">
        <div
          className="h-full rounded-full bg-linear-to-r from-warning/40 to-warning transition-[width] duration-500"
          style={{ width: `${filled * 100}%` }}
        />
      </div>
      <ol>
        {milestones.map(({ count, points, reached, at }) => (
          <li
            key={at}
            style={{ left: `${at * 100}%` }}
            className="absolute top-0 flex w-max -translate-x-1/2 flex-col items-center"
          >
            <b className={`font-semibold tabular-nums ${reached ? '' : 'text-muted'}`}>{count}人</b>
            <span
              className={`mt-1 mb-2 grid size-5 place-items-center rounded-full ring-4 ring-panel ${reached ? 'bg-warning text-window' : 'bg-hover'}`}
            >
              {reached && <CheckIcon className="size-3.5" strokeWidth={3} />}
            </span>
            {/* The last reward ends with the bar, 27 units after its milestone. */}
            <Energy
              points={points}
              className={`font-semibold ${reached ? '' : 'opacity-55'} ${at > 0.9 ? 'translate-x-[calc(27px-50%)]' : ''}`}
            />
            <span className={`text-hint ${reached ? 'text-success' : 'text-faint'}`}>
              {reached ? '已达成' : '未达成'}
            </span>
          </li>
        ))}
      </ol>
    </div>
  );
}
