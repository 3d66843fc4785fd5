/** Calls that have no effect here, oldest first: ['shell.openExternal', url] and the like. */
export const calls: unknown[][] = [];

export const record = (name: string, ...args: unknown[]): void => void calls.push([name, ...args]);

/** A subset of the real API: the compiler checks the members that the stand-in has against the real types. */
export type Part<Real> = Partial<Omit<Real, keyof NodeJS.EventEmitter | 'webContents' | 'session' | 'mainFrame'>>;
