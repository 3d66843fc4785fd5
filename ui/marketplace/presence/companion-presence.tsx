import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { debug } from '../../kit/debug.ts';
import { disposables } from '../../kit/disposables.ts';
import { systemClock } from '../../kit/flow.ts';
import { type CompanionProfile, coachProfileQuery, companionHeartbeat } from '../../service/companion/companion.ts';
import { desktop } from '../../service/desktop.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { useUser } from '../../service/session/current-user.ts';
import { useWindowEvent } from '../../service/window/window-events.ts';

const BEAT = 20_000;

const beat = () => companionHeartbeat().catch((error) => debug('[CompanionPresence] 在线续期失败:', error));

/** Sends a heartbeat at once, every 20 s, and on focus, visibility change, reconnect and system resume. */
function keepBeating(): () => void {
  void beat();
  const owned = disposables();
  owned.add(systemClock.every(BEAT, beat));
  owned.listen(document, 'visibilitychange', beat);
  owned.listen(window, 'focus', beat);
  owned.listen(window, 'online', beat);
  if (desktop.appLifecycle) owned.add(desktop.appLifecycle.onResumed(beat));
  return owned.dispose;
}

const isPresent = ({ status, online, presence_state }: CompanionProfile) =>
  status === 1 && (online === true || presence_state === 'away');

/** Sends an approved companion's heartbeat to the service. Renders nothing. */
export function CompanionPresence() {
  const { data: user } = useUser();
  return user && user.id > 0 ? <Heartbeat key={user.id} userId={user.id} /> : null;
}

function Heartbeat({ userId }: { userId: number }) {
  const { data, isFetching, refetch } = useQuery({ ...coachProfileQuery, refetchOnMount: 'always' });
  // Choosing to rest stops the heartbeat at once, before the profile is refetched.
  const [paused, setPaused] = useState(false);
  useWindowEvent('companion-presence-intent', (intent) => {
    setPaused(intent?.state ? intent.state === 'resting' : intent?.online !== true);
    void refetch();
  });

  const maintenance = useClientOperationsConfig().section('maintenance').enabled === true;
  const due = !maintenance && !paused && !isFetching && data?.user_id === userId && isPresent(data);
  useEffect(() => (due ? keepBeating() : undefined), [due]);
  return null;
}
