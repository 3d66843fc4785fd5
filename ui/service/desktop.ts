import type { Bridge } from '../../bridge/channels.ts';

/** The desktop shell's bridge objects. In a plain browser none of them exists; `desktop.ipc` tells the two apart. */
export const desktop = globalThis as Partial<Bridge>;

/** What a person reads of a failed call to the shell. The bridge's own errors are English and say nothing to them. */
export function shellErrorText(failure: unknown, fallback: string): string {
  const { message } = Object(failure);
  return typeof message === 'string' && message && !message.includes('invoking remote method') ? message : fallback;
}
