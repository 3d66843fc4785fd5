import { useOpenInMain } from '../open-in-main.ts';
import { getToken } from '../tokens.ts';
import { acceptGuildInvite } from './guild-invite.ts';

/**
 * Joins by an invite and goes where it leads; who isn't signed in goes to the login and comes back to its page.
 * `const accept = useAcceptInvite(); await accept(code);`
 */
export function useAcceptInvite(): (code: string) => Promise<void> {
  const openInMain = useOpenInMain();
  return async (code) => {
    if (getToken()) return openInMain((await acceptGuildInvite(code)).target_url);
    openInMain(`/login?redirect=${encodeURIComponent(`/i/${encodeURIComponent(code)}`)}`);
  };
}
