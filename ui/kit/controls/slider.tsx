import { type CSSProperties, useState } from 'react';
import { classes } from '../classes.ts';
import './slider.css';

interface SliderProps {
  value: number;
  onChange: (value: number) => void;
  label: string;
  min?: number;
  max?: number;
  step?: number;
  disabled?: boolean;
  /** Vertical, with the maximum at the top. */
  upright?: boolean;
  /** Shows the value with "%" while it is dragged. */
  bubble?: boolean;
  /** The thumb's size in pixels. */
  thumb?: number;
  className?: string;
}

/** `<Slider label="麦克风音量" value={volume} onChange={setVolume} />` from 0 to 100 */
export function Slider(slider: SliderProps) {
  const { value, onChange, label, min = 0, max = 100, step, disabled, upright, bubble, thumb = 14, className } = slider;
  const [dragging, setDragging] = useState(false);
  const part = max > min ? (value - min) / (max - min) : 0;
  return (
    <span
      // The thumb's centre travels the track's length minus the thumb's width.
      style={
        { '--thumb': `${thumb}px`, '--filled': `calc(${thumb / 2}px + ${part} * (100% - ${thumb}px))` } as CSSProperties
      }
      className={classes(`relative flex ${upright ? 'h-24 w-6' : 'w-full'}`, className)}
    >
      <input
        type="range"
        aria-label={label}
        aria-orientation={upright ? 'vertical' : undefined}
        {...{ value, min, max, step, disabled }}
        onChange={(event) => onChange(event.target.valueAsNumber)}
        onPointerDown={({ button }) => setDragging(button === 0)}
        onPointerUp={() => setDragging(false)}
        onPointerCancel={() => setDragging(false)}
        className={`slider ${upright ? 'h-full' : 'w-full'}`}
      />
      {bubble && dragging && (
        <span
          className={`absolute bottom-full -translate-x-1/2 rounded-s bg-window px-1.5 py-0.5 text-hint tabular-nums ${upright ? 'left-1/2 mb-3.5' : 'left-(--filled) mb-0.5'}`}
        >
          {value}%
        </span>
      )}
    </span>
  );
}
