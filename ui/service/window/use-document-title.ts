import { useEffect } from 'react';

/** The window's title for as long as the page is shown. */
export function useDocumentTitle(title: string): void {
  useEffect(() => {
    document.title = title;
    return () => {
      document.title = 'ZOVO';
    };
  }, [title]);
}
