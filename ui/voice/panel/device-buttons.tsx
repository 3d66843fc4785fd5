import { type ReactNode, useState } from 'react';
import { clamp } from '../../kit/clamp.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Slider } from '../../kit/controls/slider.tsx';
import { HeadphonesIcon, HeadphonesOffIcon, MicIcon, MicOffIcon, WaveIcon } from '../../kit/display/icons.ts';
import { useTimeout } from '../../kit/hooks/use-timeout.ts';
import { useStore } from '../../kit/store.ts';
import { useVoice, useVoiceSource } from '../react/use-voice.ts';
import { logFailure } from './log-failure.ts';
import { ACCENT } from './media-buttons.tsx';
import { PanelVolumes, shownVolumes } from './panel-volumes.ts';

type Device = 'mic' | 'speaker';

/** Long enough for the pointer to get from a button to its slider. */
const HIDE_WAIT = 150;
const MUTED = 'bg-danger/15 text-danger-text enabled:hover:bg-danger/25 enabled:hover:text-danger-text';

/** The slider to show: that of the hovered or focused button. */
function useSliderTarget() {
  const [target, setTarget] = useState<{ device: Device; left?: true }>();
  useTimeout(() => setTarget(undefined), target?.left && HIDE_WAIT, target);
  return (device: Device) => ({
    open: target?.device === device,
    onEnter: () => setTarget({ device }),
    onLeave: () => setTarget((now) => (now?.device === device ? { device, left: true } : now)),
  });
}

/** Noise reduction, microphone and speaker. */
export function DeviceButtons() {
  const source = useVoiceSource();
  const [volumes] = useState(() => new PanelVolumes(source));
  const micToggling = useStore(volumes.micToggling);
  const { mic: micVolume, speaker: speakerVolume } = useVoice((voice) => shownVolumes(voice, micToggling));
  const { micOpen, aiDenoiseOn, toggleAIDenoise } = useVoice((voice) => {
    const { micOn, voiceMode, pttArmed, aiDenoiseOn, toggleAIDenoise } = voice;
    return { micOpen: micOn || (voiceMode === 'push-to-talk' && pttArmed), aiDenoiseOn, toggleAIDenoise };
  });
  const micMuted = !micOpen || micVolume === 0;
  const speakerMuted = speakerVolume === 0;
  const sliderOf = useSliderTarget();
  return (
    <>
      <IconButton
        label="AI 降噪"
        tip="top"
        on={aiDenoiseOn}
        onClick={() => void toggleAIDenoise().catch(logFailure('切换 AI 降噪失败:'))}
        className={aiDenoiseOn ? ACCENT : ''}
      >
        <WaveIcon />
      </IconButton>
      <VoiceVolumeSlider {...sliderOf('mic')} label="麦克风音量" value={micVolume} onChange={volumes.slideMic}>
        <IconButton
          label={micMuted ? '开启麦克风' : '关闭麦克风'}
          tip={false}
          onClick={volumes.pressMic}
          className={micMuted ? MUTED : ''}
        >
          {micMuted ? <MicOffIcon /> : <MicLevel />}
        </IconButton>
      </VoiceVolumeSlider>
      <VoiceVolumeSlider
        {...sliderOf('speaker')}
        label="扬声器音量"
        value={speakerVolume}
        onChange={volumes.slideSpeaker}
      >
        <IconButton
          label={speakerMuted ? '开启扬声器' : '关闭扬声器'}
          tip={false}
          onClick={volumes.pressSpeaker}
          className={speakerMuted ? MUTED : ''}
        >
          {speakerMuted ? <HeadphonesOffIcon /> : <HeadphonesIcon />}
        </IconButton>
      </VoiceVolumeSlider>
    </>
  );
}

/** Rounded to whole pixels of the 8 px microphone head: finer steps would re-render with no visible change. */
const fillOf = (volume: number) => clamp(Math.round((volume / 60) * 8) / 8, 0.18, 1);

/** The microphone icon, filled by the input level. The only part of the panel that a volume reading re-renders. */
function MicLevel() {
  const fill = useVoice(({ micOn, localSpeaking, bgmOn, localAudioVolume }) =>
    micOn && (localSpeaking || bgmOn) ? fillOf(localAudioVolume) : 0,
  );
  return (
    <span className="relative">
      <span
        style={{ transform: `scaleY(${fill})` }}
        className="absolute top-1/8 left-3/8 h-11/24 w-1/4 origin-bottom rounded-full bg-accent will-change-transform"
      />
      <MicIcon className="relative size-4.5" />
    </span>
  );
}

interface VoiceVolumeSliderProps {
  open: boolean;
  onEnter: () => void;
  onLeave: () => void;
  label: string;
  value: number;
  onChange: (volume: number) => void;
  /** The button above which the slider appears. */
  children: ReactNode;
}

function VoiceVolumeSlider({ open, onEnter, onLeave, children, ...slider }: VoiceVolumeSliderProps) {
  return (
    <div
      role="none"
      className="relative"
      onPointerEnter={onEnter}
      onPointerLeave={onLeave}
      onFocus={({ target }) => target.matches(':focus-visible') && onEnter()}
      onBlur={({ currentTarget }) => currentTarget.matches(':hover') || onLeave()}
    >
      {children}
      {open && (
        <div className="absolute bottom-full left-1/2 z-30 -translate-x-1/2 pb-1.5 transition-opacity duration-100 starting:opacity-0">
          <div className="rounded-m bg-panel px-1.5 py-2.5 shadow-float">
            <Slider upright bubble {...slider} />
          </div>
        </div>
      )}
    </div>
  );
}
