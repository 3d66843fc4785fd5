/** Routes of the small windows. They have no title bar or back button, so the main window never navigates to them. */
export const SMALL_WINDOW_ROUTES: readonly string[] = ['/tray-notification', '/voice-overlay', '/updater'];
