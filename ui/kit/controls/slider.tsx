import { classes } from '../classes.ts';
import './slider.css';

export interface SliderProps {
  value: number;
  onChange: (value: number) => void;
  label: string;
  min?: number;
  max?: number;
  step?: number;
  disabled?: boolean;
  className?: string;
}

/** `<Slider label="麦克风音量" value={volume} onChange={setVolume} />` from 0 to 100 */
export function Slider({ value, onChange, label, min = 0, max = 100, step, disabled, className }: SliderProps) {
  const part = max > min ? (value - min) / (max - min) : 0;
  return (
    <input
      type="range"
      aria-label={label}
      {...{ value, min, max, step, disabled }}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      // The thumb's middle travels its own width less than the track.
      style={{ '--filled': `calc(7px + ${part} * (100% - 14px))` } as React.CSSProperties}
      className={classes('slider w-full', className)}
    />
  );
}
