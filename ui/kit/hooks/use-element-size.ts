import { useCallback, useState } from 'react';

/**
 * An element's client size in whole pixels, 0 until measured. While it is hidden it keeps its last size.
 * `const [measure, { width }] = useElementSize();` with `<div ref={measure} />`
 */
export function useElementSize() {
  const [size, setSize] = useState({ width: 0, height: 0 });
  const measure = useCallback((element: Element | null) => {
    if (!element) return;
    const read = () => {
      const { clientWidth: width, clientHeight: height } = element;
      if (width > 0) setSize((old) => (old.width === width && old.height === height ? old : { width, height }));
    };
    read();
    const observer = new ResizeObserver(read);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [measure, size] as const;
}
