/** The pages of the small windows. They have neither a title bar nor a way back: no link leads the main window there. */
export const SMALL_WINDOW_ROUTES: readonly string[] = ['/tray-notification', '/voice-overlay', '/updater'];
