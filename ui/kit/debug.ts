/** For diagnostic detail of the pages, which never reaches the console: `debug('[CompanionPresence]', state);` */
export function debug(..._detail: unknown[]): void {}
