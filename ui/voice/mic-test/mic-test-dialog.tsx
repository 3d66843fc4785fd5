/*
 * Shows a live level for the chosen microphone and lets the user confirm the test once a sound was
 * heard. The stored voice preferences hold the choice: selecting a device writes them, and the new
 * selection comes back through the store and restarts the test. Opening the microphone also
 * refreshes the device list, since labels become readable only then. All of this runs only while
 * `open` is true.
 */
import { useCallback, useEffect, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { CheckCircleIcon, MicIcon, WarningIcon } from '../../kit/display/icons.ts';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { type Store, useStore } from '../../kit/store.ts';
import { getVoicePrefs, voicePrefs } from '../../service/preferences/voice-prefs.ts';
import { useVoice } from '../react/use-voice.ts';
import { LevelBars } from './level-bars.tsx';
import type { MeterStatus } from './mic-level-meter.ts';
import { DEFAULT_MIC_OPTION, isMissing, micOptions, toStoredMicDevice } from './mic-options.ts';
import { useAudioInputDevices } from './use-audio-input-devices.ts';
import { useMicTest } from './use-mic-test.ts';

interface MicTestDialogProps {
  open: boolean;
  onClose: () => void;
  /** Whether the microphone access error was already shown. */
  accessFailureTold: Store<boolean>;
}

/** Lets the user choose a microphone, also for the running call, and see that it works. */
export function MicTestDialog({ open, onClose, accessFailureTold }: MicTestDialogProps) {
  const applyVoicePrefs = useVoice((voice) => voice.applyVoicePrefs);
  // The stored empty string becomes 'default' here, and `choose` turns it back when writing.
  const selection = useStore(voicePrefs).micDevice || DEFAULT_MIC_OPTION;
  const { devices, refresh } = useAudioInputDevices(open);
  const { level, status, heard } = useMicTest(open, selection, refresh, accessFailureTold);
  const [confirming, setConfirming] = useState(false);

  // Reads the preferences at the time of the choice, so the full record it writes keeps the other
  // current settings. The callback is memoised because the effect below depends on it.
  const choose = useCallback(
    (option: string) => applyVoicePrefs({ ...getVoicePrefs(), micDevice: toStoredMicDevice(option) }),
    [applyVoicePrefs],
  );
  // An empty list means that the devices aren't known yet, not that the selected one is gone. With
  // 'a' selected, [] changes nothing, while a list holding only 'b' makes 'a' count as vanished.
  const vanished = open && devices.length > 0 && isMissing(selection, devices);
  // Falling back to the default makes `vanished` false again, because the default is never
  // missing, so the effect doesn't repeat.
  useEffect(() => {
    if (vanished) choose(DEFAULT_MIC_OPTION);
  }, [vanished, choose]);

  return (
    <>
      <Dialog
        open={open}
        onClose={onClose}
        title="试麦"
        subtitle="请对着麦克风讲话，以方便检测"
        width={496}
        footer={
          <>
            <StatusLine status={status} heard={heard} />
            <Button look="primary" disabled={!heard} onClick={() => setConfirming(true)}>
              完成检测
            </Button>
          </>
        }
      >
        <div className="flex items-center justify-between rounded-m bg-panel p-4">
          <MicIcon className="size-9 rounded-full bg-accent-soft p-2 text-accent" />
          <LevelBars level={level} />
        </div>
        <p className="mt-5 mb-2 text-note text-muted">切换至麦克风</p>
        <Select
          label="切换至麦克风"
          placeholder="麦克风名称"
          options={micOptions(selection, devices)}
          value={selection}
          onChange={choose}
        />
      </Dialog>
      <ConfirmDialog
        open={open && confirming}
        onClose={() => setConfirming(false)}
        onConfirm={() => {
          // Without this reset, a dialog that stays mounted would show the confirmation at once
          // when it is next opened.
          setConfirming(false);
          onClose();
        }}
        title="你的语音设备可以正常使用"
        content="如其他人仍听不到你的声音，建议对方在个人设置中进行语音检测。"
        confirmText="确定"
        confirmVariant="primary"
        showCancel={false}
      />
    </>
  );
}

function StatusLine({ status, heard }: { status: MeterStatus; heard: boolean }) {
  const Icon = heard ? CheckCircleIcon : WarningIcon;
  // An error outranks a heard sound. Both 'idle' and 'listening' show the waiting text until
  // something is heard.
  const [text, colour] =
    status === 'error'
      ? ['无法访问麦克风', 'text-danger-text']
      : heard
        ? ['麦克风正常', 'text-success']
        : [status === 'starting' ? '正在访问麦克风...' : '等待声音输入...', 'text-accent'];
  return (
    <p role="status" className={`flex grow items-center gap-1.5 text-note ${colour}`}>
      <Icon className="size-4" />
      {text}
    </p>
  );
}
