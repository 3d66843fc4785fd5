/*
 * Renders a message's text as Markdown and decides what its links and pictures become. Web links
 * stay real anchors, but a click is intercepted and routed by address; mailto links keep the
 * default behaviour, and any other link is reduced to its content.
 */
import type { ReactNode } from 'react';
import { desktop } from '../../service/desktop.ts';
import { extractGuildInviteCode } from '../../service/guild/guild-invite.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { isHttpLinkUrl, openHttpLink } from '../../service/window/links.ts';
import { Markdown } from './markdown.tsx';
import { MessageImage } from './message-image.tsx';

const LINK = 'text-accent underline underline-offset-3 hover:brightness-125';

/** An invite link opens in the main window, any other URL in the system browser. */
function open(address: string) {
  // Both conditions must hold: without desktop.appNavigation even an invite link goes to
  // openHttpLink.
  const code = extractGuildInviteCode(address);
  if (code && desktop.appNavigation) desktop.appNavigation.openInMain(`/i/${code}`);
  else openHttpLink(address);
}

function drawLink(address: string, content: ReactNode): ReactNode {
  if (isHttpLinkUrl(address)) {
    return (
      <a
        href={address}
        target="_blank"
        rel="noreferrer"
        className={LINK}
        onClick={(event) => {
          // Without this the anchor would also follow its href, in addition to the call below.
          event.preventDefault();
          open(address);
        }}
      >
        {content}
      </a>
    );
  }
  if (/^mailto:/i.test(address)) {
    return (
      <a href={address} className={LINK}>
        {content}
      </a>
    );
  }
  // Other schemes could run script with access to the bridge, or navigate this window away.
  return content;
}

export function MessageText({ text, onPreview }: { text: string; onPreview: (src: string) => void }) {
  return (
    <Markdown
      text={text}
      drawLink={drawLink}
      drawImage={(source, alt) => {
        // An empty result is returned as it is, so no image is drawn for that source.
        const src = cdnUrl(source);
        return src && <MessageImage inline src={src} alt={alt} onPreview={onPreview} />;
      }}
    />
  );
}
