/** The allowed origins: the application's own scheme, or any port of this machine. */
export const PAGES = /^(app:\/\/.*|https?:\/\/(([\w-]+\.)*localhost|127\.0\.0\.1)(:\d+)?)$/;
