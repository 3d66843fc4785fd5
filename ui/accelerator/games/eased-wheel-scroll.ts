import { clamp } from '../../kit/clamp.ts';

const LINE_PX = 16;
const WHEEL_GAIN = 2.5;
/** The fraction of the remaining distance covered per frame. */
const EASE = 0.2;

/** Scrolls a row horizontally with the vertical wheel. Call `cancel` before scrolling the row any other way. */
export function easedWheelScroll(row: HTMLElement): { cancel(): void; release(): void } {
  // `scrollLeft` is rounded, so the easing would never reach its target: keep the exact position here.
  let position = 0;
  let target = 0;
  let frame = 0;

  const step = () => {
    position += (target - position) * EASE;
    if (Math.abs(target - position) < 0.5) position = target;
    row.scrollLeft = position;
    frame = position === target ? 0 : requestAnimationFrame(step);
  };
  const onWheel = (event: WheelEvent) => {
    // A horizontal touchpad swipe scrolls the row natively.
    if (Math.abs(event.deltaX) > Math.abs(event.deltaY)) return cancel();
    event.preventDefault();
    if (!frame) position = target = row.scrollLeft;
    const delta = event.deltaY * (event.deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE_PX : 1);
    target = clamp(target + delta * WHEEL_GAIN, 0, row.scrollWidth - row.clientWidth);
    frame ||= requestAnimationFrame(step);
  };
  const cancel = () => {
    cancelAnimationFrame(frame);
    frame = 0;
  };

  row.addEventListener('wheel', onWheel, { passive: false });
  return {
    cancel,
    release() {
      cancel();
      row.removeEventListener('wheel', onWheel);
    },
  };
}
