/*
 * Builds the functions that pages call from `bridgeObjects` and exposes them as globals. `method`
 * chooses between subscribing, sending and invoking by the channel's kind. Audio capture is
 * exposed separately, because its answers pass through `failing` and each of its subscriptions
 * gets an event channel of its own.
 */
import { contextBridge, ipcRenderer } from 'electron';
import { audioCaptureSubscription, bridgeObjects, type Event, type Request, type Send } from './channels.ts';
import type { AudioCaptureEvents } from './payloads.ts';

type AnyChannel = (Send<unknown[]> | Request<unknown, unknown[]> | Event<unknown>) & { pack?: Call };
type Call = (...args: unknown[]) => unknown;

/** Wraps the listener on each call, so that each returned function removes exactly one subscription. */
function listen(name: string, listener: Call): () => void {
  // Keeps Electron's event object from the page. `off` needs this same function, so it is held in
  // the closure.
  const heard = (_event: unknown, ...args: unknown[]) => void listener(...args);
  ipcRenderer.on(name, heard);
  return () => void ipcRenderer.off(name, heard);
}

function method({ kind, name, ...channel }: AnyChannel): Call {
  if (kind === 'event') return (listener) => listen(name, (payload) => (listener as Call)(payload));
  // With a `pack` exactly one argument travels: `file('u', 'n')` sends `{ url: 'u', name: 'n' }`.
  // Other channels pass their arguments unchanged.
  const sent = (args: unknown[]) => ('pack' in channel && channel.pack ? [channel.pack(...args)] : args);
  if (kind === 'send') return (...args) => ipcRenderer.send(name, ...sent(args));
  return (...args) => ipcRenderer.invoke(name, ...sent(args));
}

/** The capture module returns errors as values; this throws them. */
async function failing(answer: unknown): Promise<unknown> {
  const value = await answer;
  const { message, stack } = (value ?? {}) as Partial<Error>;
  if (typeof message === 'string' && typeof stack === 'string') throw value;
  return value;
}

const methods = (channels: object) =>
  Object.entries(channels).map(([action, channel]) => [action, method(channel)] as const);

const { processAudioCapture, ...plain } = bridgeObjects;

contextBridge.exposeInMainWorld('ipc', { isDesktopShell: true });
for (const [name, channels] of Object.entries(plain)) {
  contextBridge.exposeInMainWorld(name, Object.fromEntries(methods(channels)));
}
contextBridge.exposeInMainWorld('processAudioCapture', {
  ...Object.fromEntries(
    methods(processAudioCapture).map(([action, ask]) => [action, (...args: unknown[]) => failing(ask(...args))]),
  ),
  on(event: keyof AudioCaptureEvents, listener: Call) {
    const id = crypto.randomUUID();
    const { ON, OFF, EVENT } = audioCaptureSubscription(event, id);
    // Listens before asking for events, so that the first block can't arrive unheard.
    const stop = listen(EVENT.name, listener);
    ipcRenderer.send(ON.name, id);
    return () => {
      stop();
      ipcRenderer.send(OFF.name, id);
    };
  },
  off: (event: keyof AudioCaptureEvents) => ipcRenderer.send(audioCaptureSubscription(event).OFF_ALL.name, event),
});
