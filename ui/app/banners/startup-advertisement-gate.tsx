import { onDemand } from '../../kit/on-demand.tsx';
import { useUser } from '../../service/current-user.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';

const StartupAdvertisementDialog = onDemand(
  async () => (await import('./startup-advertisement-dialog.tsx')).StartupAdvertisementDialog,
);

/** A fresh advertisement for each user who signs in, and none during maintenance. */
export function StartupAdvertisementGate() {
  const { data: user } = useUser();
  const { section } = useClientOperationsConfig();
  if (!user?.id || section('maintenance').enabled === true) return null;
  return <StartupAdvertisementDialog key={user.id} userId={String(user.id)} />;
}
