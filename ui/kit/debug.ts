/** A no-op logger for diagnostic detail that must not reach the console: `debug('[CompanionPresence]', state);` */
export function debug(..._detail: unknown[]): void {}
