/*
 * Shows a file message with its name and size, and downloads the file on a click. The desktop
 * bridge does the download where it exists; elsewhere a temporary link hands the job to the
 * browser.
 */
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { DownloadIcon, FileIcon } from '../../../kit/display/icons.ts';
import { desktop } from '../../../service/desktop.ts';
import { isHttpLinkUrl } from '../../../service/window/links.ts';
import type { ChatMessage } from '../../formats/chat-message.ts';

async function download(url: string, name: string) {
  // Errors end here in the console, so the click handler needn't wait for the result. The return
  // applies after a failure too: the browser path is not a fallback for the bridge.
  if (desktop.download) {
    try {
      await desktop.download.file(url, name);
    } catch (error) {
      console.error('[FileCardContent]', error);
    }
    return;
  }
  // Browsers ignore the download name for files of another origin and open the address instead;
  // the new tab keeps that from replacing the chat page.
  const link = Object.assign(document.createElement('a'), {
    href: url,
    download: name || 'download',
    target: '_blank',
    rel: 'noreferrer',
  });
  link.click();
}

export function FileCardContent({ message }: { message: ChatMessage }) {
  const { fileName = '', fileSize, fileUrl = '' } = message;
  return (
    <div className="my-1 flex h-18.5 w-78 max-w-full items-center gap-3 rounded-m bg-raised pr-2 pl-3 text-left">
      <span className="grid size-11 shrink-0 place-items-center rounded-s bg-hover text-accent">
        <FileIcon />
      </span>
      <div className="min-w-0 grow">
        <p className="truncate">{fileName}</p>
        <p className="text-hint text-muted">{fileSize}</p>
      </div>
      <IconButton
        label="下载"
        // The URL comes from the sender, so only http and https are accepted.
        onClick={() => isHttpLinkUrl(fileUrl) && download(fileUrl, fileName)}
      >
        <DownloadIcon />
      </IconButton>
    </div>
  );
}
