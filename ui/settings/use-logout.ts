import { signOut } from '../service/session/sign-out.ts';
import { withToast } from '../service/window/with-toast.ts';
import { useVoiceSource } from '../voice/react/use-voice.ts';

/** Returns a sign-out function that works even if the logout request fails, and never rejects. */
export function useLogout(): () => Promise<void> {
  const voice = useVoiceSource();
  return async function logoutCurrentSession() {
    const { channelId, leaveVoice } = voice.get();
    await withToast({}, () => signOut({ leaveVoice: channelId ? leaveVoice : undefined, regardless: true }));
  };
}
