import { sleep, unlessAborted } from '../../ui/kit/flow.ts';
import { settings } from '../../ui/service/settings.ts';
import { ERROR_CODE, RtcError } from './failure.ts';
import { type FromPage, type Other, PATH, type ToPage } from './protocol.ts';

type Entry = Extract<FromPage, { kind: 'enter' }>;

interface SignallingEvents {
  state(state: 'CONNECTING' | 'CONNECTED' | 'DISCONNECTED'): void;
  error(error: RtcError): void;
  /** Called after joining, and again after each reconnect. */
  welcome(others: Other[]): void;
  message(message: ToPage): void;
}

const REDIAL_AFTER = 2000;
const DIALS_BEFORE_ERROR = 3;
const FIREWALL_RESTRICTION = 5501;
const REJOIN_FAILED = 5502;

/** The socket to the room. Like the real SDK's, it retries forever and reconnects by itself. */
export class Signalling {
  readonly #entry: Entry;
  readonly #on: SignallingEvents;
  readonly #end = new AbortController();
  #socket?: WebSocket;

  constructor(entry: Entry, on: SignallingEvents) {
    this.#entry = entry;
    this.#on = on;
  }

  /** Rejects only when the room refuses the signature, or on `close`. */
  async connect(): Promise<void> {
    const { signal } = this.#end;
    for (let dials = 1; ; dials++) {
      this.#on.state('CONNECTING');
      if (await unlessAborted(this.#dial(), signal)) return;
      this.#on.state('DISCONNECTED');
      if (dials === DIALS_BEFORE_ERROR) this.#fail(FIREWALL_RESTRICTION);
      await sleep(REDIAL_AFTER, { signal });
    }
  }

  send(message: FromPage): void {
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(JSON.stringify(message));
  }

  close(): void {
    this.#end.abort(new RtcError(ERROR_CODE.INVALID_OPERATION, 'failed to call join() because client was destroyed.'));
    this.#socket?.close();
  }

  /** Returns whether the join succeeded. */
  #dial(): Promise<boolean> {
    const socket = new WebSocket(settings.SERVICE_BASE_URL.replace(/^http/, 'ws') + PATH);
    this.#socket = socket;
    return new Promise((resolve, reject) => {
      socket.onopen = () => this.send(this.#entry);
      socket.onclose = () => resolve(false);
      socket.onmessage = ({ data }) => {
        const message: ToPage = JSON.parse(data);
        if (message.kind === 'refused') {
          reject(new RtcError(ERROR_CODE.SERVER_ERROR, 'The signature was refused', message.extraCode));
          socket.close();
        } else if (message.kind === 'welcome') {
          socket.onclose = () => this.#repair();
          this.#on.state('CONNECTED');
          this.#on.welcome(message.others);
          resolve(true);
        } else if (message.kind === 'expired') this.#fail(REJOIN_FAILED);
        else this.#on.message(message);
      };
    });
  }

  #repair(): void {
    if (this.#end.signal.aborted) return;
    this.#on.state('DISCONNECTED');
    this.connect().catch(() => this.#end.signal.aborted || this.#fail(REJOIN_FAILED));
  }

  #fail(extraCode: number): void {
    this.#on.error(new RtcError(ERROR_CODE.OPERATION_FAILED, 'The room can not be reached', extraCode));
  }
}
