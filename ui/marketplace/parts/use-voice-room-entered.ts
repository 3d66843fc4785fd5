import { useEffect, useEffectEvent } from 'react';
import { useRouter } from '../../kit/router.ts';

/** For dialogs that lead into an order's voice room. `onEntered` fires before the router hides the dialog's page. */
export function useVoiceRoomEntered(onEntered: () => void): void {
  const router = useRouter();
  const entered = useEffectEvent(onEntered);
  useEffect(() => router.subscribe(() => router.get().path === '/order-voice' && entered()), [router]);
}
