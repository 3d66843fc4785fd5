/*
 * Renders nothing and replaces the current route with the login once mounted.
 */
import { useEffect } from 'react';
import { useRouter } from '../../kit/router.ts';

/** Redirects to the login. */
export default function TrayNotificationPreviewPage() {
  const router = useRouter();
  useEffect(() => void router.replace('/login'), [router]);
  return null;
}
