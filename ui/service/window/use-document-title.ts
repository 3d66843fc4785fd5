import { useEffect } from 'react';

/** Sets the window's title while the component is mounted. */
export function useDocumentTitle(title: string): void {
  useEffect(() => {
    document.title = title;
    return () => {
      document.title = 'ZOVO';
    };
  }, [title]);
}
