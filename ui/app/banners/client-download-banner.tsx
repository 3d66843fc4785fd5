import { type ReactNode, useEffect, useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { desktop } from '../../service/desktop.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { readStored, writeStored } from '../../service/storage.ts';

const DISMISSED_UNTIL = 'zovo:client-download-banner-dismissed-until';
const WEEK = 7 * 24 * 60 * 60_000;
const WIDE = '(width > 767px)';

/** Offered only in a desktop browser, and not within a week of being dismissed. */
const isOffered = () =>
  !desktop.ipc &&
  !/Android|iPhone|iPad|iPod|Mobile/i.test(navigator.userAgent) &&
  matchMedia(WIDE).matches &&
  !(Number(readStored(DISMISSED_UNTIL)) > Date.now());

/** In a browser, a banner above the page that offers the desktop client; `children` receives whether it is shown. */
export function ClientDownloadBanner({ children }: { children: (shown: boolean) => ReactNode }) {
  const [shown, setShown] = useState(isOffered);
  useEffect(() => {
    const width = matchMedia(WIDE);
    const look = () => setShown(isOffered());
    width.addEventListener('change', look);
    return () => width.removeEventListener('change', look);
  }, []);

  const dismiss = () => {
    writeStored(DISMISSED_UNTIL, Date.now() + WEEK);
    setShown(false);
  };
  return (
    <>
      {shown && (
        <section
          aria-label="Zovo 客户端下载"
          className="fixed inset-x-0 top-0 flex h-12 items-center justify-center gap-4 bg-linear-to-r from-accent-soft via-accent/30 to-accent-soft px-14"
        >
          <p className="truncate">下载 Zovo 客户端，解锁加速器，享受更稳定的语音与组队体验</p>
          <a
            href={cdnUrl('updates/Zovo-Setup-x64.exe')}
            target="_blank" // a missing file would replace the page, and end its call
            rel="noreferrer"
            className="shrink-0 rounded-s bg-accent px-3 py-1 text-note font-medium text-on-accent transition hover:brightness-112"
          >
            立即下载
          </a>
          <span className="absolute right-3">
            <Tooltip label="关闭" align="end">
              <CloseButton label="关闭下载提示" onClick={dismiss} />
            </Tooltip>
          </span>
        </section>
      )}
      {children(shown)}
    </>
  );
}
