import type { ReactNode } from 'react';

/** In a browser, a strip above the whole page that offers the client; it tells its content whether it is shown. */
export function ClientDownloadBanner({ children }: { children: (shown: boolean) => ReactNode }) {
  return children(false);
}
