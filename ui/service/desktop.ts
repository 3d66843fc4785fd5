import type { Bridge } from '../../bridge/channels.ts';

/** The desktop shell's bridge objects. In a plain browser none of them exists; `desktop.ipc` tells the two apart. */
export const desktop = globalThis as Partial<Bridge>;
