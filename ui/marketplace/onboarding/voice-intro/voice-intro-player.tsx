/*
 * Plays a recording with its own button, waveform and time display around a hidden-control audio
 * element. The element is the source of truth: its play, pause, time and metadata events set the
 * React state, and the button merely asks it to start or stop. The displayed progress is derived
 * from the played time and the duration. Errors go to the parent, which also decides what removal
 * means.
 */
import { useEffect, useRef, useState } from 'react';
import { clamp } from '../../../kit/clamp.ts';
import { IconButton } from '../../../kit/controls/icon-button.tsx';
import { PauseIcon, PlayIcon, TrashIcon } from '../../../kit/display/icons.ts';
import { formatVoiceIntroTime } from './voice-intro-file.ts';

const VOICE_INTRO_PLAY_ERROR = '语音暂时无法播放，请点击播放重试，或重新上传';

/** Heights in pixels. */
const VOICE_INTRO_WAVEFORM = [
  8, 14, 21, 12, 25, 17, 10, 19, 27, 16, 23, 11, 18, 26, 14, 21, 9, 17, 24, 13, 20, 28, 16, 10, 22, 15, 25, 18, 12, 21,
  14, 8,
];

/**
 * Each of the 32 bars takes 8 of the 256 units. The round caps add 1.5 at both ends, hence the 3
 * subtracted: a height of 8 draws a line from 13.5 to 18.5 that looks 8 high and is centred at 16.
 * The shape is fixed and isn't computed from the audio.
 */
const waveform = (
  <svg aria-hidden="true" viewBox="0 0 256 32" className="h-8 w-64 stroke-current">
    <path
      d={VOICE_INTRO_WAVEFORM.map((height, bar) => `M${bar * 8 + 4} ${17.5 - height / 2}v${height - 3}`).join('')}
      strokeWidth={3}
      strokeLinecap="round"
    />
  </svg>
);

interface VoiceIntroPlayerProps {
  src: string;
  /** In seconds; shown until the audio's own duration has loaded. */
  storedDuration: number;
  /** Disabling also stops playback. */
  disabled: boolean;
  /** Called with an empty string at every new attempt. */
  onError: (text: string) => void;
  onRemove: () => void;
}

/** Plays one recording; pass its URL as the `key` too. */
export function VoiceIntroPlayer({ src, storedDuration, disabled, onError, onRemove }: VoiceIntroPlayerProps) {
  const element = useRef<HTMLAudioElement>(null);
  const [playing, setPlaying] = useState(false);
  const [played, setPlayed] = useState(0);
  // Starts with the stored value and is replaced once the metadata gives a finite, positive
  // duration. Later changes of `storedDuration` have no effect on a mounted player.
  const [duration, setDuration] = useState(storedDuration);
  // The returned cleanup pauses the audio, both when `disabled` turns true and on unmount. The
  // element is captured beforehand because the ref may already be null when the cleanup runs.
  useEffect(() => {
    const audio = element.current;
    return disabled ? undefined : () => audio?.pause();
  }, [disabled]);

  const fail = () => {
    setPlaying(false);
    onError(VOICE_INTRO_PLAY_ERROR);
  };
  // Leaves `playing` to the element's events, so the icon also follows pauses that didn't come
  // from this button.
  const toggle = () => {
    const audio = element.current;
    if (!audio || playing) return audio?.pause();
    // Clears the last message before the new attempt, so that an old failure doesn't stay visible
    // during playback.
    onError('');
    // An element that has failed stays in its error state; loading again makes a retry possible
    // with the same URL.
    if (audio.error) audio.load();
    // Pausing before playback starts rejects with `AbortError`, which isn't a failure.
    return audio.play().catch((error: Error) => error.name !== 'AbortError' && element.current && fail());
  };

  // Percentage of the coloured copy that is revealed: 15 of 60 seconds gives 25, which clips 75%
  // from the right. A zero duration gives 0 instead of dividing by it, and the clamp covers a
  // position beyond a duration that is too short.
  const share = duration > 0 ? clamp((played / duration) * 100, 0, 100) : 0;
  const Icon = playing ? PauseIcon : PlayIcon;
  return (
    <div className="flex h-12 w-fit items-center gap-3 rounded-m bg-window px-2">
      {/* biome-ignore lint/a11y/useMediaCaption: the user's own recording has no captions. */}
      <audio
        ref={element}
        src={src}
        preload="metadata"
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onLoadedMetadata={({ currentTarget: { duration: real } }) =>
          Number.isFinite(real) && real > 0 && setDuration(real)
        }
        onTimeUpdate={({ currentTarget }) => setPlayed(currentTarget.currentTime)}
        onEnded={({ currentTarget }) => {
          // Rewinds so that the display returns to the start and the next click plays from the
          // beginning.
          currentTarget.currentTime = 0;
          setPlayed(0);
        }}
        onError={fail}
      />
      <IconButton
        label={playing ? '暂停语音介绍' : '播放语音介绍'}
        tip={false}
        look="filled"
        round
        disabled={disabled}
        onClick={toggle}
      >
        <Icon strokeWidth={2.5} className="size-4 fill-current text-accent" />
      </IconButton>
      <div
        role="progressbar"
        aria-label="语音播放进度"
        aria-valuemin={0}
        aria-valuemax={duration || 1}
        aria-valuenow={Math.min(played, duration)}
        className="relative text-faint/50"
      >
        {waveform}
        <div style={{ clipPath: `inset(0 ${100 - share}% 0 0)` }} className="absolute inset-0 text-accent">
          {waveform}
        </div>
      </div>
      <span
        role="timer"
        aria-label={`已播放${Math.floor(played)}秒，共${Math.ceil(duration)}秒`}
        className="text-hint text-muted tabular-nums"
      >
        {formatVoiceIntroTime(played)} / {formatVoiceIntroTime(duration)}
      </span>
      <IconButton label="删除语音介绍" disabled={disabled} onClick={onRemove}>
        <TrashIcon />
      </IconButton>
    </div>
  );
}
