import { createContext, useContext, useRef, useSyncExternalStore } from 'react';
import { sameParts } from '../../kit/same-parts.ts';
import type { Observable } from '../../kit/store.ts';
import type { VoiceContextValue } from '../voice.ts';

/** For tests of screens: `<VoiceContext value={createStore({ ...initialVoiceState, joinVoice } as VoiceContextValue)}>`. */
export const VoiceContext = createContext<Observable<VoiceContextValue> | null>(null);

/**
 * The voice connection. Select only what you render, `useVoice((voice) => voice.connected)` or `useVoice(({ micOn,
 * toggleMic }) => ({ micOn, toggleMic }))`: without a selector, every volume reading re-renders.
 */
export function useVoice(): VoiceContextValue;
export function useVoice<T>(selector: (voice: VoiceContextValue) => T): T;
export function useVoice<T>(selector?: (voice: VoiceContextValue) => T): T | VoiceContextValue {
  const source = useVoiceSource();
  const last = useRef<T | VoiceContextValue>(undefined);
  return useSyncExternalStore(source.subscribe, () => {
    const next = selector ? selector(source.get()) : source.get();
    if (!sameParts(last.current, next)) last.current = next;
    return last.current as T | VoiceContextValue;
  });
}

/** The voice store without a subscription, for use outside rendering: `voice.get().leaveVoice()`. */
export function useVoiceSource(): Observable<VoiceContextValue> {
  const source = useContext(VoiceContext);
  if (!source) throw new Error('useVoice must be used within VoiceProvider');
  return source;
}
