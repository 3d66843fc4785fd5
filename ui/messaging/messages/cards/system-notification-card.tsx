/*
 * Draws a system notice with its picture, title and text, plus at most one button that leads to
 * the subject. On each render the message's two URLs are tried as an order, a team path and a
 * general link; the button shows when one of them succeeds. An order opens a dialog inside the
 * card through local state, while a team or link target leaves the card for the main window or the
 * browser.
 */
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import { OrderDialog } from '../../../screens.ts';
import { desktop } from '../../../service/desktop.ts';
import { cdnUrl } from '../../../service/pictures/cdn-url.ts';
import { openHttpLink, resolveAdvertisementTarget } from '../../../service/window/links.ts';
import { useOpenInMain } from '../../../service/window/open-in-main.ts';
import type { ChatMessage } from '../../formats/chat-message.ts';
import {
  notificationImageSource,
  orderNotificationTarget,
  scheduledTeamNotificationPath,
} from '../notification-target.ts';

/** A system notice, with a link to its subject. */
export function SystemNotificationCard({ message }: { message: ChatMessage }) {
  const { systemTitle, systemContent, systemImageUrl, systemActionText, systemLinkUrl, systemZovoUrl } = message;
  const [showsOrder, setShowsOrder] = useState(false);
  const openInMain = useOpenInMain();

  const image = notificationImageSource(systemImageUrl, cdnUrl);
  const order = orderNotificationTarget(systemZovoUrl, systemLinkUrl);
  const team = scheduledTeamNotificationPath(systemZovoUrl);
  // The second argument tells the resolver whether the desktop bridge offers in-app navigation.
  const link = resolveAdvertisementTarget(
    { zovo_url: systemZovoUrl, link_url: systemLinkUrl },
    desktop.appNavigation !== undefined,
  );
  // The order of the tests matters because the lookups read the same URLs and more than one may
  // match. An order therefore wins over a team path, and a general link is used only when both are
  // absent.
  const act = () => {
    if (order) setShowsOrder(true);
    else if (team) openInMain(team);
    else if (link?.type === 'zovo') openInMain(link.url);
    else if (link) openHttpLink(link.url);
  };

  return (
    <div className="my-1 w-125 max-w-full overflow-hidden rounded-m bg-raised text-left">
      <Picture src={image} ratio="remembered" fallback={null} className="w-full" />
      <div className="p-4 select-text">
        <b className="text-lead font-semibold">{systemTitle}</b>
        <p className="mt-1 wrap-anywhere whitespace-pre-wrap text-muted">{systemContent}</p>
        {(order || team || link) && (
          <Button size="s" onClick={act} className="mt-3">
            {systemActionText || '查看详情'}
          </Button>
        )}
      </div>
      {showsOrder && order && <OrderDialog {...order} onClose={() => setShowsOrder(false)} />}
    </div>
  );
}
