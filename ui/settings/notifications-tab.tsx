/*
 * Lets the user set the volume of the notification sounds and switch each sound on or off. The
 * stored preferences are flattened into one form for useTabForm, the rows edit single fields of
 * it, and saving splits it up again.
 */
import { SwitchRow } from '../kit/controls/switch-row.tsx';
import { useStore } from '../kit/store.ts';
import { applySoundPrefs, SOUND_CATEGORIES, type SoundCategory, soundPrefs } from '../service/preferences/sound.ts';
import { Section } from './parts/section.tsx';
import { VolumeRow } from './parts/volume-row.tsx';
import { type SettingsTabProps, useTabForm } from './use-tab-form.ts';

/**
 * The keys are the section titles, displayed in this order. A category left out here gets no
 * switch, but its stored value still passes through the form and is saved unchanged.
 */
const GROUPS: Record<string, SoundCategory[]> = {
  私信提示音: ['privateMessage'],
  耳机与麦克风: ['headphoneMute', 'micMute'],
  语音音效: ['joinChannel', 'leaveChannel', 'userConnect', 'userDisconnect', 'interactionSound'],
  主播模式提示音: ['streamerMode', 'newUserMuted'],
};

export function NotificationsTab(tab: SettingsTabProps) {
  const stored = useStore(soundPrefs);
  const { form, edit } = useTabForm(tab, {
    name: 'notifications',
    baseline: { volume: stored.volume, ...stored.categories },
    // Undoes the flattening: { volume: 60, micMute: true } becomes a volume of 60 and categories
    // of { micMute: true }.
    save: ({ volume, ...categories }) => applySoundPrefs({ volume, categories }),
  });
  return (
    <>
      <Section title="提示音量">
        <VolumeRow title="音量调节" value={form.volume} onChange={(volume) => edit({ volume })} />
      </Section>
      {Object.entries(GROUPS).map(([title, categories]) => (
        <Section key={title} title={title}>
          {categories.map((name) => (
            <SwitchRow
              key={name}
              title={SOUND_CATEGORIES[name].label}
              checked={form[name]}
              onChange={(on) => edit({ [name]: on })}
            />
          ))}
        </Section>
      ))}
    </>
  );
}
