/*
 * Measures how far a scrolling box is from its two ends and turns the result into a mask.
 * Scrolling and a change in the content's size both lead to the same measurement.
 */
import { type ReactNode, useCallback, useState } from 'react';

/** Scrolls without a scrollbar, and fades each edge that has more content beyond it. */
export function FadingScroll({ className, children }: { className: string; children: ReactNode }) {
  const [above, setAbove] = useState(false);
  const [below, setBelow] = useState(false);
  // Distances up to 8 pixels count as the end: with a scrollHeight of 900, a clientHeight of 600
  // and a scrollTop of 295, 5 pixels remain and the lower edge does not fade.
  const look = useCallback(({ scrollTop, scrollHeight, clientHeight }: Element) => {
    setAbove(scrollTop > 8);
    setBelow(scrollHeight - clientHeight - scrollTop > 8);
  }, []);
  // Observes the inner element, because the outer box can keep its size while its content grows.
  // The stable callback keeps React from detaching and observing again on every render, and the
  // returned function disconnects on unmount.
  const watch = useCallback(
    (content: HTMLDivElement | null) => {
      const view = content?.parentElement;
      if (!view) return;
      const size = new ResizeObserver(() => look(view));
      size.observe(content);
      return () => size.disconnect();
    },
    [look],
  );
  // A depth of 0 puts the opaque stop right at the edge, which leaves that edge without a fade.
  const [top, bottom] = [above, below].map((more) => (more ? 20 : 0));
  return (
    <div
      onScroll={(event) => look(event.currentTarget)}
      style={{ maskImage: `linear-gradient(transparent, #000 ${top}px calc(100% - ${bottom}px), transparent)` }}
      className={`overflow-x-hidden overflow-y-auto [scrollbar-width:none] ${className}`}
    >
      <div ref={watch}>{children}</div>
    </div>
  );
}
