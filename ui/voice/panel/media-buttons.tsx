import { Button } from '../../kit/controls/button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { MusicIcon, RecordIcon, ScreenShareIcon } from '../../kit/display/icons.ts';
import { type Observable, useStore } from '../../kit/store.ts';
import { useVoice, useVoiceSource } from '../react/use-voice.ts';
import { type CloudRecording, formatElapsed } from './cloud-recording.ts';
import { logFailure } from './log-failure.ts';
import './record-dot.css';

/** The look of a panel button whose feature is on. */
export const ACCENT = 'bg-accent-soft text-accent aria-pressed:bg-accent-soft aria-pressed:text-accent';

export function ShareButton({ onPick }: { onPick: () => void }) {
  const voice = useVoiceSource();
  const sharing = useVoice((now) => now.screenSharing);
  const stop = () => {
    const { stopScreenShare, notifyShareStopped } = voice.get();
    stopScreenShare().then(notifyShareStopped).catch(logFailure('停止共享失败:'));
  };
  return (
    <Button
      size="s"
      ignoreDoubleClick
      onClick={sharing ? stop : onPick}
      className={`h-8 grow px-0 ${sharing ? ACCENT : ''}`}
    >
      <ScreenShareIcon />
      {sharing ? '停止共享' : '共享屏幕'}
    </Button>
  );
}

export function RecordButton({ recording }: { recording: CloudRecording }) {
  const voice = useVoiceSource();
  const running = useStore(recording.recordingId) !== null;
  const locked = useVoice((now) => now.remoteUsers.length === 0);
  const press = async () => {
    const { guildId, channelId, channelName } = voice.get();
    if (running) await recording.stopRecording();
    else if (guildId && channelId) await recording.startRecording(guildId, channelId, channelName ?? '');
  };
  return (
    <IconButton
      label={running ? '停止录音' : locked ? '房间需 2 人以上' : '开始录音'}
      look="filled"
      tip="top"
      ignoreDoubleClick
      disabled={locked && !running}
      onClick={press}
      className={running ? 'flex w-auto min-w-16 justify-center gap-1.5 bg-danger/15 px-2' : 'w-11'}
    >
      {running ? <Elapsed seconds={recording.elapsed} /> : <RecordIcon />}
    </IconButton>
  );
}

function Elapsed({ seconds }: { seconds: Observable<number> }) {
  return (
    <>
      <span className="record-dot size-2 rounded-full bg-danger" />
      <span className="text-hint text-danger-text tabular-nums">{useStore(seconds, formatElapsed)}</span>
    </>
  );
}

export function MusicButton({ onPick }: { onPick: () => void }) {
  const { bgmOn, stopBgm } = useVoice(({ bgmOn, stopBgm }) => ({ bgmOn, stopBgm }));
  return (
    <IconButton
      label="背景伴奏"
      look="filled"
      tip="top"
      on={bgmOn}
      ignoreDoubleClick
      onClick={() => void (bgmOn ? stopBgm().catch(logFailure('停止伴奏失败:')) : onPick())}
      className={`w-11 ${bgmOn ? ACCENT : ''}`}
    >
      <MusicIcon />
    </IconButton>
  );
}
