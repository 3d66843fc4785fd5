/*
 * Shows the signed-in user's avatar in the rail and owns the open state of everything reached from
 * it. The pop-up only reports what was chosen; the dialogs are mounted beside it rather than
 * inside it, so they stay open after it closes. A new presence status goes to the server first and
 * then into the query cache, from which both the badge and the pop-up are drawn.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { usePopup } from '../../kit/layers/popup.ts';
import { useRoute, useRouter } from '../../kit/router.ts';
import { BackpackModal, InviteRewardModal, SettingsModal } from '../../screens.ts';
import { answerOf } from '../../service/client.ts';
import { presenceStatusQuery } from '../../service/first-screen.ts';
import { putApiUsersPresenceStatus } from '../../service/operations/users.ts';
import type { PresenceStatus } from '../../service/people/presence.ts';
import { PresenceStatusBadge } from '../../service/people/presence-status.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { queryClient } from '../../service/query-client.ts';
import { isRuntimeNavigationVisible, useClientOperationsConfig } from '../../service/runtime-config.ts';
import { useUser } from '../../service/session/current-user.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { RailEntry } from './rail-entry.tsx';
import { UserPopup } from './user-popup.tsx';

/** The signed-in user's avatar, with the pop-up and the dialogs that it opens. */
export function RailPersonal() {
  const router = useRouter();
  const { settings } = useRoute().values;
  const { data: user } = useUser();
  // Until the status has loaded, and also if loading fails, the badge and the pop-up show
  // 'online'.
  const { data: status = 'online' } = useQuery({ ...presenceStatusQuery, meta: { silent: true } });
  const { isEnabled, section } = useClientOperationsConfig();
  const popup = usePopup();
  // Doubles as the open flag of the settings dialog: undefined means closed, a tab name means open
  // on that tab.
  const [settingsTab, setSettingsTab] = useState<'profile' | 'notifications'>();
  const [backpackOpen, setBackpackOpen] = useState(false);
  const [inviteOpen, setInviteOpen] = useState(false);

  useEffect(() => {
    // Only this one route value opens the dialog; others are ignored.
    if (settings !== 'notifications') return;
    // Copied into state before the route is replaced, so the dialog stays open whatever the route
    // holds afterwards.
    setSettingsTab(settings);
    void router.replace('/discover');
  }, [settings, router]);

  // Preload the settings when the pop-up opens. A failed load is retried when they are clicked.
  useEffect(() => {
    if (popup.anchor) SettingsModal.load().catch(() => {});
  }, [popup.anchor]);

  return (
    <>
      <RailEntry
        label="个人中心"
        look="bare"
        aria-haspopup="dialog"
        aria-expanded={popup.anchor !== undefined}
        onClick={popup.toggle}
      >
        <UserAvatar userId={user?.id} avatar={user?.avatar} className="size-10" />
        <PresenceStatusBadge status={status} compact />
      </RailEntry>
      {popup.anchor && (
        <UserPopup
          anchor={popup.anchor}
          onClose={popup.close}
          status={status}
          onStatusChange={(next) => next !== status && changePresence(next)}
          onOpenSettings={() => setSettingsTab('profile')}
          onOpenBackpack={() => setBackpackOpen(true)}
          onOpenInvite={() => setInviteOpen(true)}
          canInvite={
            isEnabled('invite_activity') && isRuntimeNavigationVisible(section('navigation'), 'invite_activity')
          }
        />
      )}
      <SettingsModal
        open={settingsTab !== undefined}
        onClose={() => setSettingsTab(undefined)}
        defaultTab={settingsTab}
      />
      <BackpackModal open={backpackOpen} onClose={() => setBackpackOpen(false)} />
      <InviteRewardModal open={inviteOpen} onClose={() => setInviteOpen(false)} />
    </>
  );
}

/**
 * The new status isn't shown early: if the request throws, the cache keeps the old one and there
 * is nothing to roll back.
 */
async function changePresence(status: PresenceStatus): Promise<void> {
  await withToast({ failed: '状态切换失败，请稍后重试' }, async () => {
    await answerOf(putApiUsersPresenceStatus({ body: { status } }));
    // Cancel any fetch in flight: it would return the old status.
    await queryClient.cancelQueries(presenceStatusQuery);
    // Writing the accepted status here redraws the badge and the pop-up without another fetch.
    queryClient.setQueryData(presenceStatusQuery.queryKey, status);
  });
}
