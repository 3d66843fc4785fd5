import { useLayoutEffect } from 'react';

/** For windows without a ground of their own: only what the page draws is seen. */
export function useTransparentPage(): void {
  useLayoutEffect(() => {
    const parts = [document.documentElement, document.body];
    for (const { style } of parts) Object.assign(style, { background: 'transparent', colorScheme: 'normal' });
    return () => {
      for (const { style } of parts) Object.assign(style, { background: '', colorScheme: '' });
    };
  }, []);
}
