import { loud } from './loud.ts';

type Listener = (
  details: Pick<Electron.OnHeadersReceivedListenerDetails, 'url' | 'responseHeaders'>,
  answer: (response: Electron.HeadersReceivedResponse) => void,
) => void;

/** Passes the listener only the responses to requests for pictures, and lets it only cancel them. */
export function createWebRequest() {
  let schemes: string[] = [];
  let listener: Listener | undefined;
  return loud('webRequest', {
    onHeadersReceived({ urls, types }: Electron.WebRequestFilter, next: Listener): void {
      if (String(types) !== 'image') throw new Error('The stand-in for electron filters only images');
      schemes = urls.map((pattern) => pattern.replace('*/*', ''));
      listener = next;
    },
    /** What a page's browser has to hold back until `isCancelled` has answered. */
    get patterns() {
      return listener ? [{ resourceType: 'Image' as const, requestStage: 'Response' as const }] : [];
    },
    isCancelled(url: string, headers: { name: string; value: string }[]): Promise<boolean> {
      const responseHeaders: Record<string, string[]> = {};
      for (const { name, value } of headers) {
        responseHeaders[name] ??= [];
        responseHeaders[name].push(value);
      }
      return new Promise((resolve) => {
        if (!listener || !schemes.some((scheme) => url.startsWith(scheme))) resolve(false);
        else listener({ url, responseHeaders }, ({ cancel = false }) => resolve(cancel));
      });
    },
  });
}
