/*
 * Shows the trigger of a date range picker as one field with the start day, the end day and a
 * calendar icon. It holds no state: its props go straight to the picker, which hands back the
 * click handler and the expanded state for the button.
 */
import { CalendarIcon } from '../../kit/display/icons.ts';
import { DateRangePicker, type DateRangePickerProps } from './date-range-picker.tsx';
import { dayText } from './local-day.ts';

export function DateRangeField(picker: Omit<DateRangePickerProps, 'children'>) {
  return (
    <DateRangePicker {...picker}>
      {(trigger) => (
        <button
          type="button"
          {...trigger}
          className="flex h-9 w-77 shrink-0 items-center gap-3 rounded-s border border-line bg-window px-3 text-note tabular-nums transition-colors aria-expanded:border-accent"
        >
          <Day day={picker.value.from} placeholder="选择开始时间" />
          <span className="h-px w-2 bg-faint" />
          <Day day={picker.value.to} placeholder="选择结束时间" />
          <CalendarIcon className="size-4 text-muted" />
        </button>
      )}
    </DateRangePicker>
  );
}

/**
 * Each end is drawn by itself, so one can show its day while the other still shows its
 * placeholder.
 */
function Day({ day, placeholder }: { day?: Date; placeholder: string }) {
  return <span className={`flex-1 ${day ? '' : 'text-faint'}`}>{day ? dayText(day) : placeholder}</span>;
}
