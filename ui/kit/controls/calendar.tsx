/*
 * Wraps Ark UI's date picker as an inline calendar whose value the caller holds. Days come in as
 * `YYYY-MM-DD` strings, are parsed for the picker's root, and are turned back into strings for
 * `onChange`. The month's name and the day grids read the visible range from the picker's context,
 * so they must be rendered inside that root. Several months are the same grid drawn at successive
 * offsets from the first visible month.
 */
import { DatePicker, parseDate, useDatePickerContext } from '@ark-ui/react/date-picker';
import { ChevronLeftIcon, ChevronRightIcon } from '../display/icons.ts';
import { IconButton } from './icon-button.tsx';

interface CalendarProps {
  /** The accessible name. */
  label: string;
  /** Days as `YYYY-MM-DD`: none, one, or the first and the last of a range. */
  value: readonly string[];
  /**
   * Gets the whole new selection, not just the day clicked. The caller must pass it back as
   * `value`, which controls the picker.
   */
  onChange: (days: string[]) => void;
  /** The earliest and the latest day that can be chosen. */
  min: string;
  /**
   * Like `min`, it goes through `parseDate`, so it needs the same `YYYY-MM-DD` form as `value`.
   */
  max: string;
  /** The first click reports one day, the second both in order. */
  range?: boolean;
  /** The number of months shown side by side. */
  months?: number;
  /** Shows month and year drop-downs instead of the month's name. */
  selects?: boolean;
  /** The time zone for "today"; defaults to the system's. */
  timeZone?: string;
  className?: string;
}

/**
 * The texts that all calendars share; `content`, the name of the whole, is added from `label` at
 * render.
 */
const TRANSLATIONS: DatePicker.RootProps['translations'] = {
  dayCell: ({ valueText }) => valueText,
  prevTrigger: () => '上个月',
  nextTrigger: () => '下个月',
  monthSelect: '选择月份',
  yearSelect: '选择年份',
};

const SELECT = 'h-8 cursor-pointer rounded-s bg-raised px-2 font-medium hover:bg-hover';

/** The months of a date picker, without a pop-up of its own. It takes its colour from `--color-accent`. */
export function Calendar({
  label,
  value,
  onChange,
  min,
  max,
  range,
  months = 1,
  selects,
  timeZone = Intl.DateTimeFormat().resolvedOptions().timeZone,
  className,
}: CalendarProps) {
  // `fixedWeeks` gives each month the same number of rows, so the height doesn't jump when the
  // user pages. `value` is spread because the prop is readonly, and `String` turns a picked date
  // back into `YYYY-MM-DD`.
  return (
    <DatePicker.Root
      inline
      fixedWeeks
      locale="zh-CN"
      timeZone={timeZone}
      translations={{ ...TRANSLATIONS, content: label }}
      selectionMode={range ? 'range' : 'single'}
      numOfMonths={months}
      closeOnSelect={false}
      min={parseDate(min)}
      max={parseDate(max)}
      value={parseDate([...value])}
      onValueChange={(change) => onChange(change.value.map(String))}
      className={className}
    >
      <DatePicker.Content className="outline-none">
        <div className="flex items-center justify-between">
          <DatePicker.PrevTrigger asChild>
            <IconButton label="上个月" tip={false}>
              <ChevronLeftIcon />
            </IconButton>
          </DatePicker.PrevTrigger>
          {selects ? (
            <span className="flex gap-1">
              <DatePicker.MonthSelect className={SELECT} />
              <DatePicker.YearSelect className={SELECT} />
            </span>
          ) : (
            <MonthName />
          )}
          <DatePicker.NextTrigger asChild>
            <IconButton label="下个月" tip={false}>
              <ChevronRightIcon />
            </IconButton>
          </DatePicker.NextTrigger>
        </div>
        <div className="flex gap-4">
          {[...Array(months).keys()].map((offset) => (
            <Month key={offset} offset={offset} />
          ))}
        </div>
      </DatePicker.Content>
    </DatePicker.Root>
  );
}

/**
 * Names the first visible month, however many are shown: a range that starts on 2024-03-01 gives
 * `2024年3月`.
 */
function MonthName() {
  const { year, month } = useDatePickerContext().visibleRange.start;
  return <b className="font-medium">{`${year}年${month}月`}</b>;
}

/**
 * Days outside the month are invisible but keep their cells, so the columns stay aligned. The
 * `not-data-selected` conditions keep the hover, today and in-range colours off a selected day.
 * The ends of a range lose the corners that face its middle; a range of one day is both start and
 * end, so it keeps all four.
 */
const DAY = [
  'grid h-7.5 place-items-center rounded-s text-note tabular-nums -outline-offset-2 data-outside-range:invisible',
  'data-disabled:cursor-default data-disabled:opacity-30 not-data-disabled:not-data-selected:hover:bg-hover',
  'data-today:not-data-selected:text-accent data-selected:bg-accent data-selected:font-medium data-selected:text-on-accent',
  'data-in-range:not-data-selected:rounded-none data-in-range:not-data-selected:bg-accent/8',
  'data-range-start:data-in-range:not-data-range-end:rounded-r-none data-range-end:not-data-range-start:rounded-l-none',
].join(' ');

/**
 * Draws one month's grid; `offset` 0 is the first visible month, 1 the month after it.
 */
function Month({ offset }: { offset: number }) {
  const calendar = useDatePickerContext();
  const { weeks, visibleRange } = calendar.getOffset({ months: offset });
  const { start } = visibleRange;
  // A month forward and a day back gives the last day whatever the month's length: 1 February 2024
  // becomes 1 March, then 29 February. The cells get this range, so each grid judges which days
  // are outside by its own month.
  const end = start.add({ months: 1 }).subtract({ days: 1 });
  return (
    <DatePicker.Table className="w-full table-fixed outline-none">
      <DatePicker.TableHead>
        <DatePicker.TableRow>
          {calendar.weekDays.map(({ short }) => (
            <DatePicker.TableHeader key={short} className="h-7 text-hint font-normal text-faint">
              {short}
            </DatePicker.TableHeader>
          ))}
        </DatePicker.TableRow>
      </DatePicker.TableHead>
      <DatePicker.TableBody>
        {weeks.map((week) => (
          <DatePicker.TableRow key={String(week[0])}>
            {week.map((day) => (
              <DatePicker.TableCell key={String(day)} value={day} visibleRange={{ start, end }} className="p-0">
                <DatePicker.TableCellTrigger className={DAY}>{day.day}</DatePicker.TableCellTrigger>
              </DatePicker.TableCell>
            ))}
          </DatePicker.TableRow>
        ))}
      </DatePicker.TableBody>
    </DatePicker.Table>
  );
}
