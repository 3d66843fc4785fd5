import { useEffect, useRef, useState } from 'react';
import { classes } from '../../kit/classes.ts';
import { PauseIcon, PlayIcon } from '../../kit/display/icons.ts';

interface CardVoiceIntroProps {
  src?: string;
  /** In seconds; shown until the audio's own duration has loaded. */
  initialDuration?: number;
  /** Styled for a line of text rather than over a picture. */
  inline?: boolean;
  className?: string;
}

/** Only one introduction plays at a time in a window. */
let playingAudio: HTMLAudioElement | undefined;

const BARS = [5, 10, 14, 8, 12, 6, 9];
const seconds = (time: number) => `${Math.max(0, Math.round(time))}S`;

/** Plays a companion's voice introduction. */
export function CardVoiceIntro({ src, ...player }: CardVoiceIntroProps) {
  return src?.trim() ? <Player key={src} src={src} {...player} /> : null;
}

function Player({ src, initialDuration = 0, inline, className }: CardVoiceIntroProps) {
  const element = useRef<HTMLAudioElement>(null);
  const [state, setState] = useState<'idle' | 'playing' | 'failed'>('idle');
  const [duration, setDuration] = useState(initialDuration);
  const [elapsed, setElapsed] = useState(0);
  const playing = state === 'playing';

  // Pauses on unmount, and also when the page is hidden with its state kept.
  useEffect(
    () => () => {
      element.current?.pause();
      if (playingAudio === element.current) playingAudio = undefined;
    },
    [],
  );

  /** Created on the first click: most introductions in a list are never played. */
  const createAudio = () => {
    const audio = new Audio(src);
    const stopped = () => setState((now) => (now === 'playing' ? 'idle' : now));
    audio.onloadedmetadata = () => Number.isFinite(audio.duration) && setDuration(audio.duration);
    audio.ontimeupdate = () => setElapsed(audio.currentTime);
    audio.onplay = () => {
      if (playingAudio !== audio) playingAudio?.pause();
      playingAudio = audio;
      setState('playing');
    };
    audio.onpause = stopped;
    audio.onended = () => {
      stopped();
      setElapsed(0);
    };
    audio.onerror = () => setState('failed');
    return audio;
  };

  const toggle = () => {
    element.current ??= createAudio();
    const audio = element.current;
    if (playing) return audio.pause();
    if (state === 'failed') audio.load();
    setState('idle');
    // Pausing before playback starts rejects with `AbortError`, which isn't a failure.
    audio.play().catch((error: Error) => error.name !== 'AbortError' && setState('failed'));
  };

  const Icon = playing ? PauseIcon : PlayIcon;
  return (
    <span className={classes('inline-flex', className)}>
      <button
        type="button"
        aria-pressed={playing}
        aria-label={{ idle: '播放语音介绍', playing: '暂停语音介绍', failed: '重试播放语音介绍' }[state]}
        onClick={toggle}
        className={`flex h-6.5 items-center gap-1.5 rounded-full pr-2.5 pl-2 text-hint font-medium tabular-nums transition-colors aria-pressed:bg-accent aria-pressed:text-on-accent ${inline ? 'bg-accent-soft text-accent' : 'bg-black/65 text-white'}`}
      >
        <Icon className="size-3.5 fill-current" />
        <span className="flex items-center gap-0.5">
          {BARS.map((height) => (
            <span key={height} style={{ height }} className="w-0.5 rounded-full bg-current" />
          ))}
        </span>
        {state === 'failed' ? (
          <span role="status">播放失败</span>
        ) : (
          `${playing ? `${seconds(elapsed)}/` : ''}${seconds(duration)}`
        )}
      </button>
    </span>
  );
}
