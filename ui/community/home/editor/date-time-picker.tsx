/*
 * Lets the user pick a date and time in UTC+8 within given bounds, through a button that opens a
 * popover with a calendar and lists of hours and minutes. The popover works on its own copy of the
 * value, which is limited to the bounds on each render. The form hears of it only when the user
 * confirms or clears; every other way of closing drops the copy. The popover is mounted only while
 * open, so each opening starts again from the form's value.
 */
import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '../../../kit/controls/button.tsx';
import { Calendar } from '../../../kit/controls/calendar.tsx';
import { Select } from '../../../kit/controls/select.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import { stopBubbling, useLayer } from '../../../kit/layers/layer.ts';
import { usePopup } from '../../../kit/layers/popup.ts';
import {
  type Bounds,
  clampDateTime,
  formatPickerDateTime,
  hourOptions,
  isPickerDateTime,
  minuteOptions,
  type PickerDateTime,
  POPOVER_HEIGHT,
  parsePickerDateTime,
  popoverPlace,
} from './picker-time.ts';

interface CommunityDateTimePickerProps extends Bounds {
  /**
   * Must be unique in the page: the popover's id is derived from it, and aria-controls refers to
   * that.
   */
  id: string;
  ariaLabel: string;
  /** A wall-clock time in UTC+8, or empty. */
  value: string;
  /**
   * Receives the confirmed time in the same format as value, or an empty text from the clear
   * button.
   */
  onChange: (value: string) => void;
  placeholder: string;
  clearLabel: string;
}

export function CommunityDateTimePicker(picker: CommunityDateTimePickerProps) {
  const { id, ariaLabel, value, placeholder } = picker;
  const popover = usePopup();
  // Turns 2030-03-01T09:30 into 2030/03/01 and 09:30 with two spaces between them, which
  // whitespace-pre keeps from collapsing. Text in another format is shown as it stands.
  const shown = isPickerDateTime(value) ? value.replaceAll('-', '/').replace('T', '  ') : value;
  return (
    <>
      <button
        type="button"
        id={id}
        aria-label={ariaLabel}
        aria-haspopup="dialog"
        aria-expanded={popover.anchor !== undefined}
        aria-controls={popover.anchor && `${id}-picker`}
        onClick={popover.toggle}
        className="flex h-10 w-65 items-center gap-2 rounded-s bg-window px-3 text-left outline outline-line transition-[outline-color] hover:outline-faint focus-visible:outline-2 focus-visible:outline-accent aria-expanded:outline-2 aria-expanded:outline-accent"
      >
        <span className={`grow overflow-hidden text-ellipsis whitespace-pre tabular-nums ${value ? '' : 'text-faint'}`}>
          {shown || placeholder}
        </span>
        <Picture src="/images/channel/icon-calendar.svg" className="size-4.5" />
      </button>
      {popover.anchor instanceof Element && <Popover {...picker} button={popover.anchor} onClose={popover.close} />}
    </>
  );
}

function Popover({
  id,
  ariaLabel,
  value,
  onChange,
  clearLabel,
  min,
  max,
  button,
  onClose,
}: CommunityDateTimePickerProps & { button: Element; onClose: () => void }) {
  const panel = useRef<HTMLDivElement>(null);
  // Measured once, on mounting, from the button and the window alone. The panel isn't in the page
  // yet, so its height has to be the constant POPOVER_HEIGHT.
  const [place] = useState(() => popoverPlace(button.getBoundingClientRect(), window));
  // May lie outside the bounds, or be empty; read working for the time that is shown and
  // confirmed.
  const [chosen, setChosen] = useState(value);
  useLayer(panel, { anchor: button, onEscape: onClose, onPressOutside: onClose });
  // The panel's place is fixed at mounting, so it closes when the button may have moved, instead
  // of following it.
  useEffect(() => {
    // Close only on a scroll that moves the button: the lists of hours and minutes scroll too.
    const { top } = button.getBoundingClientRect();
    const onScroll = () => button.getBoundingClientRect().top !== top && onClose();
    // One signal removes both listeners. The scroll listener needs capture, because scroll events
    // of inner containers don't bubble up to the window.
    const listening = new AbortController();
    addEventListener('resize', onClose, { signal: listening.signal });
    addEventListener('scroll', onScroll, { signal: listening.signal, capture: true });
    return () => listening.abort();
  }, [button, onClose]);

  const bounds = { min, max };
  // Limited again on each render, since min and max can move on while the popover is open. The
  // result must be a complete time even if chosen is empty, because its day, hour and minute are
  // read below.
  const working = clampDateTime(chosen, bounds);
  const time = parsePickerDateTime(working);
  // Merges into the limited time, not into chosen, so the fields that weren't touched stay as
  // displayed. With a minimum of 15:30 on the 2nd and 09:00 on the 3rd shown, choosing the 2nd
  // stores 09:00 on the 2nd, and the next render raises it to 15:30. An empty selection from the
  // calendar keeps the current day.
  const choose = (fields: Partial<PickerDateTime>) => setChosen(formatPickerDateTime({ ...time, ...fields }));
  const finish = (text: string) => {
    onChange(text);
    onClose();
  };

  // Rendered into the body so that no scrolling ancestor clips it. React events still bubble from
  // a portal to the component's parents, hence stopBubbling.
  return createPortal(
    <div
      ref={panel}
      id={`${id}-picker`}
      role="dialog"
      aria-label={ariaLabel}
      tabIndex={-1}
      {...stopBubbling}
      style={{ ...place, height: POPOVER_HEIGHT }}
      className="fixed z-50 flex flex-col justify-between rounded-m bg-raised px-3 pt-2 pb-3 shadow-float outline-none transition-opacity duration-150 [app-region:no-drag] starting:opacity-0"
    >
      <Calendar
        label="选择日期时间"
        timeZone="Asia/Shanghai"
        min={parsePickerDateTime(min).day}
        max={parsePickerDateTime(max).day}
        value={[time.day]}
        onChange={([day = time.day]) => choose({ day })}
      />
      <div className="flex items-center gap-2 pl-1">
        <span className="grow text-note text-muted">时间</span>
        <Select
          label="小时"
          options={hourOptions(time, bounds)}
          value={time.hour}
          onChange={(hour) => choose({ hour })}
          {...SELECT}
        />
        :
        <Select
          label="分钟"
          options={minuteOptions(time, bounds)}
          value={time.minute}
          onChange={(minute) => choose({ minute })}
          {...SELECT}
        />
      </div>
      <div className="flex gap-2">
        <Button look="ghost" size="s" onClick={() => finish('')} className="mr-auto -ml-1 px-2">
          {clearLabel}
        </Button>
        <Button size="s" onClick={onClose}>
          取消
        </Button>
        <Button look="primary" size="s" onClick={() => finish(working)}>
          确认
        </Button>
      </div>
    </div>,
    document.body,
  );
}

const SELECT = { className: 'w-25', triggerClassName: 'h-8', maxHeight: 220 };
