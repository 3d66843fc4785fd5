import { signOut } from '../service/session/sign-out.ts';
import { withToast } from '../service/window/with-toast.ts';

/** Signs out even if the logout request fails, and never rejects. */
export async function logoutCurrentSession(): Promise<void> {
  await withToast({}, () => signOut({ regardless: true }));
}
