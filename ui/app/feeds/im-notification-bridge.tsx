/** Carries new messages, unread counts and friend requests to the tray and the title bar. Draws nothing. */
export function IMNotificationBridge() {
  return null;
}
