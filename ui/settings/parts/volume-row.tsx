/*
 * Lays out a volume setting as a titled row with a slider and its value in per cent; it keeps no
 * state, so both follow the value passed in.
 */
import { SettingRow } from '../../kit/controls/setting-row.tsx';
import { Slider } from '../../kit/controls/slider.tsx';

export function VolumeRow({
  title,
  value,
  onChange,
}: {
  title: string;
  value: number;
  onChange: (value: number) => void;
}) {
  return (
    <SettingRow title={title}>
      <div className="flex shrink-0 items-center gap-3">
        <span className="text-note text-muted tabular-nums">{value}%</span>
        <Slider label={title} value={value} onChange={onChange} thumb={18} className="w-85.5" />
      </div>
    </SettingRow>
  );
}
