import { useState } from 'react';
import { onDemand } from '../../kit/on-demand.tsx';
import { toast } from '../../service/window/toast-store.ts';
import type { BgmChoice } from '../music/bgm-source-picker.tsx';
import { useVoice, useVoiceSource } from '../react/use-voice.ts';
import { isDesktopShell } from '../rtc/adapter.ts';
import type { ScreenShareChoice } from '../share/screen-share-picker.tsx';
import { DeviceButtons } from './device-buttons.tsx';
import { logFailure } from './log-failure.ts';
import { MusicButton, RecordButton, ShareButton } from './media-buttons.tsx';
import { ModeButton } from './mode-button.tsx';
import { PanelHeader } from './panel-header.tsx';
import type { PanelMemory } from './panel-memory.ts';

const ScreenSharePicker = onDemand(async () => (await import('../share/screen-share-picker.tsx')).ScreenSharePicker);
const BgmSourcePicker = onDemand(async () => (await import('../music/bgm-source-picker.tsx')).BgmSourcePicker);
const MicTestDialog = onDemand(async () => (await import('../mic-test/mic-test-dialog.tsx')).MicTestDialog);

interface VoiceControlPanelProps {
  guildId: string;
  activeChannelId?: string;
  /** Replaces the default `leaveVoice`. */
  onLeaveVoice?: () => Promise<void>;
  onOpenEnergySupply: () => void;
  memory: PanelMemory;
}

/** The current call and its controls. Renders nothing without a call. */
export function VoiceControlPanel(props: VoiceControlPanelProps) {
  const { guildId, activeChannelId, onLeaveVoice, onOpenEnergySupply, memory } = props;
  const voice = useVoiceSource();
  const connected = useVoice((now) => now.connected);
  const [dialog, setDialog] = useState<'share' | 'music' | 'mic-test'>();
  const [leaving, setLeaving] = useState(false);
  if (leaving && !connected) setLeaving(false);
  const shown = connected && !leaving;
  const closeDialog = () => setDialog(undefined);

  const leave = async () => {
    setLeaving(true);
    await (onLeaveVoice ?? voice.get().leaveVoice)().catch(logFailure('退出语音失败:'));
    // Always reset: the parent may handle a failure itself, and a call that continues needs its panel.
    setLeaving(false);
  };
  const startShare = async ({ source, ...settings }: ScreenShareChoice) => {
    const { screenSharing, stopScreenShare, startScreenShare } = voice.get();
    // An earlier choice was published while the picker was open again.
    if (screenSharing) await stopScreenShare();
    await startScreenShare({ sourceId: source?.id, ...settings });
  };
  const pickMusic = () => (isDesktopShell ? setDialog('music') : toast('info', '背景伴奏仅在桌面端可用'));
  const startMusic = ({ pid, volume }: BgmChoice) => {
    const { setBgmVolume, startBgm, startBgmAll } = voice.get();
    void setBgmVolume(volume);
    (pid === undefined ? startBgmAll() : startBgm(pid)).catch(logFailure('开始伴奏失败:'));
  };

  return (
    <>
      {shown && (
        <section aria-label="语音" className="m-2 shrink-0 rounded-m bg-raised p-2">
          <PanelHeader guildId={guildId} activeChannelId={activeChannelId} onLeave={() => void leave()} />
          <div className="mt-1.5 flex gap-1.5">
            <ShareButton onPick={() => setDialog('share')} />
            <RecordButton recording={memory.recording} />
            <MusicButton onPick={pickMusic} />
          </div>
          <hr className="mt-2 mb-1.5 border-line" />
          <div className="flex items-center gap-0.5">
            <ModeButton onTestMic={() => setDialog('mic-test')} />
            <DeviceButtons />
          </div>
        </section>
      )}
      <ScreenSharePicker
        open={shown && dialog === 'share'}
        onClose={closeDialog}
        onStart={(choice) => void startShare(choice).catch(logFailure('开始共享失败:'))}
        onOpenEnergySupply={onOpenEnergySupply}
      />
      <BgmSourcePicker open={shown && dialog === 'music'} onClose={closeDialog} onStart={startMusic} />
      <MicTestDialog
        open={shown && dialog === 'mic-test'}
        onClose={closeDialog}
        accessFailureTold={memory.micAccessFailureTold}
      />
    </>
  );
}
