import { onDemand } from '../kit/on-demand.tsx';

/** Kept out of the first bundle: the login and the small windows are drawn without the providers. */
export const AppProviders = onDemand(async () => (await import('./app-providers.tsx')).AppProviders);
