import { clamp } from '../../kit/clamp.ts';
import { Slider } from '../../kit/controls/slider.tsx';

/** A `Menu` item with a user's volume slider. */
export function VolumeItem({ volume, onChange }: { volume: number; onChange: (volume: number) => void }) {
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the slider inside takes the focus.
    <div role="menuitem" className="px-2.5 pt-1 pb-1.5">
      <p className="mb-1 text-note text-muted">用户音量</p>
      <Slider bubble label="用户音量" value={clamp(volume, 0, 100)} onChange={onChange} />
    </div>
  );
}
