/*
 * Renders a button that captures the next usable key press as a shortcut. While `recording` is on,
 * document-wide listeners feed each key to `recordKey`, whose outcome either keeps recording, ends
 * it, or ends it and reports a shortcut. The recorder stores no shortcut itself: the parent may
 * refuse the reported one, and the button goes on showing `value`.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { recordKey } from './shortcut-rules.ts';

interface ShortcutRecorderProps {
  value: string;
  onChange: (shortcut: string) => void;
  /** Ignores keys that a global shortcut would make impossible to type. */
  restrictUnsafe?: boolean;
}

export function ShortcutRecorder({ value, onChange, restrictUnsafe = false }: ShortcutRecorderProps) {
  const [recording, setRecording] = useState(false);
  const button = useRef<HTMLButtonElement>(null);

  // An effect event sees the latest `onChange` and `restrictUnsafe` without making the effect
  // below subscribe again.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
    const outcome = recordKey(event, restrictUnsafe);
    if (outcome === 'ignore') return;
    setRecording(false);
    if (outcome !== 'cancel') onChange(outcome.shortcut);
  });
  useEffect(() => {
    if (!recording) return;
    const listening = new AbortController();
    // Capturing at the document gets the key before the focused button or an enclosing dialog can
    // act on it.
    const options = { capture: true, signal: listening.signal };
    document.addEventListener('keydown', onKeyDown, options);
    document.addEventListener(
      'pointerdown',
      ({ target }) => button.current?.contains(target as Node) || setRecording(false),
      options,
    );
    return () => listening.abort();
  }, [recording]);

  const shown = value || '未设置';
  const idleColour = value ? '' : 'text-faint';
  return (
    <button
      ref={button}
      type="button"
      aria-label={recording ? '正在录制快捷键' : `设置快捷键，当前${shown}`}
      onClick={() => setRecording(!recording)}
      className={`flex h-11 w-80 max-w-[55%] shrink-0 items-center gap-3 rounded-s bg-window px-3 text-left outline transition-[outline-color] focus-visible:outline-2 focus-visible:outline-accent ${recording ? 'outline-2 outline-accent' : 'outline-line hover:outline-faint'}`}
    >
      <span className={`grow truncate ${recording ? 'text-accent' : idleColour}`}>
        {recording ? '请按下快捷键' : shown}
      </span>
      <span className="shrink-0 text-note text-muted">{recording ? '取消' : '设置'}</span>
    </button>
  );
}
