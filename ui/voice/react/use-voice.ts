import { createContext, useContext, useRef, useSyncExternalStore } from 'react';
import type { VoiceContextValue } from '../voice.ts';

export interface VoiceSource {
  get(): VoiceContextValue;
  subscribe(listener: () => void): () => void;
}

export const VoiceContext = createContext<VoiceSource | null>(null);

const sameParts = (a: unknown, b: unknown): boolean => {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false;
  if (Object.getPrototypeOf(a) !== Object.getPrototypeOf(b) || a instanceof Set || a instanceof Map) return false;
  const [left, right] = [Object.entries(a), b as Record<string, unknown>];
  return left.length === Object.keys(b).length && left.every(([key, value]) => Object.is(value, right[key]));
};

/**
 * The voice connection. Take only what you show, `useVoice((voice) => voice.connected)` or
 * `useVoice(({ micOn, toggleMic }) => ({ micOn, toggleMic }))`: without a selector every volume reading redraws you.
 */
export function useVoice(): VoiceContextValue;
export function useVoice<T>(selector: (voice: VoiceContextValue) => T): T;
export function useVoice<T>(selector?: (voice: VoiceContextValue) => T): T | VoiceContextValue {
  const source = useContext(VoiceContext);
  if (!source) throw new Error('useVoice must be used within VoiceProvider');
  const last = useRef<T | VoiceContextValue>(undefined);
  return useSyncExternalStore(source.subscribe, () => {
    const next = selector ? selector(source.get()) : source.get();
    if (!sameParts(last.current, next)) last.current = next;
    return last.current as T | VoiceContextValue;
  });
}
