import { onDemand } from '../kit/on-demand.tsx';

/** Kept out of the entry bundle: the login and the small windows render without the providers. */
export const AppProviders = onDemand(async () => (await import('./app-providers.tsx')).AppProviders);
