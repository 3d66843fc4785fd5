import { useEffect, useEffectEvent } from 'react';
import { useRouter } from '../../kit/router.ts';

/** For dialogs that lead into an order's voice room. The router tells of it before it hides the page that holds them. */
export function useVoiceRoomEntered(onEntered: () => void): void {
  const router = useRouter();
  const entered = useEffectEvent(onEntered);
  useEffect(() => router.subscribe(() => router.get().path === '/order-voice' && entered()), [router]);
}
