/*
 * Overrides the background and colour scheme of the root and body while the calling component is
 * mounted.
 */
import { useLayoutEffect } from 'react';

/** Makes the page background transparent, for transparent windows. */
export function useTransparentPage(): void {
  // A layout effect runs before the browser paints, which avoids an opaque flash.
  useLayoutEffect(() => {
    const parts = [document.documentElement, document.body];
    for (const { style } of parts) Object.assign(style, { background: 'transparent', colorScheme: 'normal' });
    return () => {
      for (const { style } of parts) Object.assign(style, { background: '', colorScheme: '' });
    };
  }, []);
}
