import { onDemand } from '../../kit/on-demand.tsx';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { useUser } from '../../service/session/current-user.ts';

const StartupAdvertisementDialog = onDemand(
  async () => (await import('./startup-advertisement-dialog.tsx')).StartupAdvertisementDialog,
);

/** Remounts the advertisement for each user who signs in, and hides it during maintenance. */
export function StartupAdvertisementGate() {
  const { data: user } = useUser();
  const { section } = useClientOperationsConfig();
  if (!user?.id || section('maintenance').enabled === true) return null;
  return <StartupAdvertisementDialog key={user.id} userId={String(user.id)} />;
}
