/*
 * Draws the voice settings and connects them to the shared tab form. Most controls only edit the
 * form, and their values reach the voice session when the form is saved. Device choices differ:
 * they are edited and also applied to the session at once, so they are remembered as trials.
 * Saving makes the trials permanent, whereas a reset or leaving the tab puts the stored devices
 * back.
 */
import { useEffect, useRef } from 'react';
import { Radio } from '../../kit/controls/radio.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { SettingRow } from '../../kit/controls/setting-row.tsx';
import { SwitchRow } from '../../kit/controls/switch-row.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useStore } from '../../kit/store.ts';
import { getVoicePrefs, voicePrefs } from '../../service/preferences/voice-prefs.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useVoiceSource } from '../../voice/react/use-voice.ts';
import { Section } from '../parts/section.tsx';
import { VolumeRow } from '../parts/volume-row.tsx';
import { type SettingsTabProps, useTabForm } from '../use-tab-form.ts';
import { deviceOptions, SYSTEM_DEVICE, useAudioDevices } from './audio-devices.ts';
import { MicTest } from './mic-test.tsx';
import { ShortcutRecorder } from './shortcut-recorder.tsx';
import { SHORTCUT_FIELDS, type ShortcutField, shortcutRefusal } from './shortcut-rules.ts';

/**
 * Each row ties a device kind to its preference fields and to the session method that switches it.
 * `as const` keeps the names literal, so that they can index the form and the session with type
 * checking.
 */
const DEVICES = [
  { title: '麦克风', kind: 'audioinput', device: 'micDevice', volume: 'micVolume', use: 'setMicDevice' },
  { title: '扬声器', kind: 'audiooutput', device: 'speakerDevice', volume: 'speakerVolume', use: 'setSpeakerDevice' },
] as const;
type DeviceSetting = (typeof DEVICES)[number];

export function VoiceTab(tab: SettingsTabProps) {
  const voice = useVoiceSource();
  const [devices, enumerateDevices] = useAudioDevices();

  // A chosen device is used at once; unless it is saved, the voice session reverts to the stored one.
  const onTrial = useRef(new Set<DeviceSetting>());
  // Reads the stored preferences at the time of the call, so a device saved earlier is the one
  // restored. With no trials pending it does nothing, so it may run repeatedly.
  const endTrials = useStable(() => {
    for (const { device, use } of onTrial.current) voice.get()[use](getVoicePrefs()[device]);
    onTrial.current.clear();
  });
  // `endTrials` is the effect's cleanup, not its body: it runs on unmount, not on mount.
  useEffect(() => endTrials, [endTrials]);

  const { form, edit } = useTabForm(tab, {
    name: 'voice',
    baseline: useStore(voicePrefs),
    // Returns nothing, which the form counts as saved; only `false` would mean otherwise. If
    // applying the preferences throws, the trials are not cleared and can still be reverted.
    save(prefs) {
      voice.get().applyVoicePrefs(prefs);
      // Without this, leaving the tab after a save would needlessly switch the devices again.
      onTrial.current.clear();
    },
    onReset: endTrials,
  });

  const chooseDevice = (setting: DeviceSetting, deviceId: string) => {
    edit({ [setting.device]: deviceId });
    // The set holds the row objects of `DEVICES`, so trying three microphones in turn leaves one
    // entry and one device to restore.
    onTrial.current.add(setting);
    voice.get()[setting.use](deviceId);
  };
  // Checks against the form rather than the stored preferences, so a clash with another field's
  // unsaved edit is refused too. A refusal leaves the field as it was.
  const acceptShortcut = (field: ShortcutField, shortcut: string) => {
    const refusal = shortcutRefusal(form, field, shortcut);
    if (refusal) toast('error', refusal);
    else edit({ [field]: shortcut });
  };
  // The props for one radio button. Both share a name and derive `checked` from the form, so a
  // reset moves the selection back.
  const mode = (voiceMode: typeof form.voiceMode) => ({
    name: 'voice-mode',
    checked: form.voiceMode === voiceMode,
    onSelect: () => edit({ voiceMode }),
    className: 'flex h-10',
  });

  return (
    <>
      <Section>
        {DEVICES.map((setting) => (
          <div key={setting.kind}>
            <SettingRow title={setting.title}>
              <DeviceSelect
                label={setting.title}
                options={deviceOptions(devices, setting.kind)}
                value={form[setting.device]}
                onChange={(deviceId) => chooseDevice(setting, deviceId)}
              />
            </SettingRow>
            <VolumeRow
              title={`${setting.title}音量`}
              value={form[setting.volume]}
              onChange={(volume) => edit({ [setting.volume]: volume })}
            />
          </div>
        ))}
      </Section>
      <Section title="麦克风测试">
        <MicTest enumerateDevices={enumerateDevices} />
      </Section>
      <Section title="语音输入模式">
        <Radio {...mode('voice-activity')}>自由发言</Radio>
        <Radio {...mode('push-to-talk')}>
          按
          <kbd className="max-w-30 min-w-7.5 truncate rounded-s bg-hover px-2 py-0.5 text-center font-sans text-note">
            {form.pttShortcut}
          </kbd>
          说话
        </Radio>
      </Section>
      <Section title="语音快捷键">
        {SHORTCUT_FIELDS.map(({ field, title }) => (
          <fieldset key={field} aria-label={title} className="min-w-0 *:py-1.5">
            <SettingRow title={title}>
              <ShortcutRecorder
                value={form[field]}
                onChange={(shortcut) => acceptShortcut(field, shortcut)}
                restrictUnsafe={field === 'pttShortcut'}
              />
            </SettingRow>
          </fieldset>
        ))}
      </Section>
      <Section title="语音改善">
        <SwitchRow
          title="AI智能降噪"
          description="使用AI算法过滤背景噪声"
          checked={form.aiDenoise}
          onChange={(aiDenoise) => edit({ aiDenoise })}
        />
      </Section>
    </>
  );
}

interface DeviceSelectProps {
  label: string;
  options: ReturnType<typeof deviceOptions>;
  value: string;
  onChange: (deviceId: string) => void;
}

/** A stored device that is unplugged is shown as the system default, but stays stored. */
function DeviceSelect({ value, ...select }: DeviceSelectProps) {
  // Nothing matches while the device list is still empty or when the device is gone. The fallback
  // affects only what is displayed; the form changes only when the user picks an option.
  const chosen = select.options.find((option) => option.value === value);
  return (
    <div title={chosen?.label ?? SYSTEM_DEVICE} className="w-85.5 shrink-0">
      <Select {...select} value={chosen?.value ?? ''} triggerClassName="h-11" optionClassName="min-h-9.5" />
    </div>
  );
}
