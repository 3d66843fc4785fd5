import { type CSSProperties, type MouseEvent, type ReactNode, useState } from 'react';
import { Calendar } from '../../kit/controls/calendar.tsx';
import { Floating } from '../../kit/layers/floating.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import { type DateRange, dayText, readLocalTime } from './local-day.ts';

const DEFAULT_THEME = { background: '#0A0D1B', border: '#2D3455', accent: '#00D3DD' };

export interface DateRangePickerProps {
  value: DateRange;
  /** The first click reports one day at both ends, the second the whole range. */
  onChange: (range: DateRange) => void;
  popupId: string;
  theme?: Partial<typeof DEFAULT_THEME>;
  /** The earliest and the latest day that can be chosen. */
  startMonth?: Date;
  endMonth?: Date;
  numberOfMonths?: number;
  /** Renders the trigger, which must receive these props. */
  children: (trigger: { onClick: (event: MouseEvent) => void; 'aria-expanded': boolean }) => ReactNode;
}

export function DateRangePicker({
  value,
  onChange,
  popupId,
  theme,
  startMonth = new Date(2024, 0, 1),
  endMonth = new Date(new Date().getFullYear() + 1, 11, 31),
  numberOfMonths = 2,
  children,
}: DateRangePickerProps) {
  const popup = usePopup();
  const { background, border, accent } = { ...DEFAULT_THEME, ...theme };
  const colours = {
    background,
    borderColor: border,
    '--color-raised': background,
    '--color-accent': accent,
    '--color-on-accent': '#fff',
  };
  return (
    <>
      {children({ onClick: popup.toggle, 'aria-expanded': popup.anchor !== undefined })}
      {popup.anchor && (
        <Floating
          id={popupId}
          anchor={popup.anchor}
          onClose={popup.close}
          gap={4}
          style={colours as CSSProperties}
          className="border p-3"
        >
          <RangeCalendar
            value={value}
            onChange={onChange}
            onChosen={popup.close}
            months={numberOfMonths}
            min={dayText(startMonth)}
            max={dayText(endMonth)}
          />
        </Floating>
      )}
    </>
  );
}

interface RangeCalendarProps extends Pick<DateRangePickerProps, 'value' | 'onChange'> {
  onChosen: () => void;
  months: number;
  min: string;
  max: string;
}

/** One opening of the calendar, which starts a new range at the first click. */
function RangeCalendar({ value: { from, to }, onChange, onChosen, ...calendar }: RangeCalendarProps) {
  const [started, setStarted] = useState(false);
  const choose = (days: string[]) => {
    const [first, last] = days.map(readLocalTime);
    onChange({ from: first, to: last ?? first });
    setStarted(true);
    if (last) onChosen();
  };
  // Both ends, also of a single day: with one end the calendar would take the next click for the other.
  const ends = [from, started ? undefined : to].flatMap((day) => (day ? dayText(day) : []));
  return <Calendar {...calendar} label="选择日期范围" range selects value={ends} onChange={choose} className="w-120" />;
}
