/** The storage key of what closing the main window does: "tray" or "quit", as plain text. Without it the user is asked. */
export const CLOSE_BEHAVIOR = 'zovo:close-behavior';
