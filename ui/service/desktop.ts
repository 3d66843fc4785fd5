import type { Bridge } from '../../bridge/channels.ts';

/** The desktop shell's bridge objects. None exists in a plain browser; check `desktop.ipc` to detect the shell. */
export const desktop = globalThis as Partial<Bridge>;

/** The user-facing text of a failed IPC call. The bridge's own errors are English, so they get the fallback. */
export function shellErrorText(failure: unknown, fallback: string): string {
  const { message } = Object(failure);
  return typeof message === 'string' && message && !message.includes('invoking remote method') ? message : fallback;
}
