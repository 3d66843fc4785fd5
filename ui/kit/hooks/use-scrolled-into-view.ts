import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

interface Watch {
  /** The scroll container; defaults to the marker's nearest scrolling ancestor. */
  root?: RefObject<Element | null>;
  /** Pixels above and below the root that count as visible. */
  margin?: number;
  enabled?: boolean;
  /** When this changes, a marker that is still in view is reported again. */
  renewOn?: unknown;
}

function scrollerOf({ parentElement: parent }: Element): Element | null {
  if (!parent) return null;
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent);
}

/**
 * Calls `onEnter` when the marker comes into view, for endless lists:
 * `<div ref={useScrolledIntoView(loadMore, { margin: 200, enabled: hasMore && !loading, renewOn: pages.length })} />`
 */
export function useScrolledIntoView(onEnter: () => unknown, { root, margin = 0, enabled = true, renewOn }: Watch = {}) {
  const [marker, setMarker] = useState<Element | null>(null);
  const enter = useEffectEvent(onEnter);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new observer reports the marker's state at once.
  useEffect(() => {
    if (!marker || !enabled) return;
    const observer = new IntersectionObserver((entries) => entries.at(-1)?.isIntersecting && enter(), {
      root: root?.current ?? scrollerOf(marker),
      rootMargin: `${margin}px 0px`,
    });
    observer.observe(marker);
    return () => observer.disconnect();
  }, [marker, root, margin, enabled, renewOn]);
  return setMarker;
}
