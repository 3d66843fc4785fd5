/*
 * Feeds the tray pop-up's card from two sources, the route's data and later updates from the
 * desktop client, and reports clicks back to that client. Whichever source delivers last
 * determines what is shown.
 */
import { useEffect, useState } from 'react';
import type { TrayNotificationPayload } from '../../../bridge/payloads.ts';
import { readRecord } from '../../kit/record.ts';
import { useRoute } from '../../kit/router.ts';
import { desktop } from '../../service/desktop.ts';
import { useTransparentPage } from '../transparent-page.ts';
import { TrayNotificationCard } from './tray-notification-card.tsx';

/** The pop-up above the tray icon. Its initial data comes in the URL. */
export default function TrayNotificationPage() {
  const { data } = useRoute().values;
  const [payload, setPayload] = useState<TrayNotificationPayload>();
  useTransparentPage();
  useEffect(() => {
    const first = readRecord(data) as TrayNotificationPayload | undefined;
    // Without a readable record, a payload that has already arrived stays.
    if (first) setPayload(first);
  }, [data]);
  useEffect(() => {
    const stop = desktop.trayNotification?.onUpdate(setPayload);
    // Called after subscribing, so that an update sent in response finds its listener.
    desktop.trayNotification?.ready();
    return stop;
  }, []);

  // Friend requests alone are enough to show the card.
  if (!payload || (payload.cards.length === 0 && !payload.friendRequestUnread)) return null;
  return (
    <TrayNotificationCard
      data={payload}
      onCardClick={({ key }) => desktop.trayNotification?.click(key)}
      onFriendRequestClick={() => desktop.trayNotification?.clickFriendRequest()}
      onIgnore={() => desktop.trayNotification?.ignore()}
    />
  );
}
