import { useState } from 'react';
import { Slider } from '../../kit/controls/slider.tsx';

/** How loud somebody is heard, as a part of a `Menu`. The value stands above the thumb while it is dragged. */
export function VolumeItem({ volume, onChange }: { volume: number; onChange: (volume: number) => void }) {
  const [dragging, setDragging] = useState(false);
  const shown = Math.min(Math.max(volume, 0), 100);
  return (
    <div className="px-2.5 pt-1 pb-1.5">
      <p className="mb-1 text-note text-muted">用户音量</p>
      <div
        className="relative flex"
        onPointerDown={({ button }) => setDragging(button === 0)}
        onPointerUp={() => setDragging(false)}
        onPointerCancel={() => setDragging(false)}
      >
        <Slider label="用户音量" value={shown} onChange={onChange} />
        {dragging && (
          <span
            style={{ left: `calc(7px + ${shown / 100} * (100% - 14px))` }}
            className="absolute bottom-full mb-0.5 -translate-x-1/2 rounded-s bg-window px-1.5 py-0.5 text-hint tabular-nums"
          >
            {shown}%
          </span>
        )}
      </div>
    </div>
  );
}
