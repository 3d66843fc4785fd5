import type { ChatClient } from './sdk.ts';

/** What `useIM` gives a screen. */
export interface IMConnection {
  /** The signed-in client while `ready`. */
  im: ChatClient | undefined;
  ready: boolean;
  /** Text of the last failure. */
  error: string | undefined;
  /** Signs this window out of the chat. */
  logout(): Promise<void>;
}
