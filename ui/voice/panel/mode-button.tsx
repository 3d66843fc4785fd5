import { ChevronUpIcon, GearIcon, MicIcon } from '../../kit/display/icons.ts';
import { Menu, MenuItem, MenuLine, type MenuProps } from '../../kit/layers/menu.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { getVoicePrefs } from '../../service/preferences/voice-prefs.ts';
import { useVoice } from '../react/use-voice.ts';
import type { VoiceMode } from '../voice.ts';

const MODES: VoiceMode[] = ['voice-activity', 'push-to-talk'];

/** Shows the voice mode, and offers the other mode and the microphone test. */
export function ModeButton({ onTestMic }: { onTestMic: () => void }) {
  const mode = useVoice((voice) => voice.voiceMode);
  const talking = useVoice((voice) => voice.pushToTalkActive);
  const menu = usePopup();
  return (
    <div className="flex min-w-0 grow">
      <Tooltip label="松开结束说话" side="top" open={talking}>
        <button
          type="button"
          aria-haspopup="menu"
          aria-expanded={menu.anchor !== undefined}
          onClick={menu.toggle}
          className={`flex h-8 min-w-0 items-center gap-0.5 rounded-s pr-1 pl-1.5 text-note transition-colors hover:bg-hover aria-expanded:bg-hover ${talking ? 'text-accent' : 'text-muted hover:text-text'}`}
        >
          <ModeName mode={mode} />
          <ChevronUpIcon className="size-3.5" />
        </button>
      </Tooltip>
      {menu.anchor && <VoiceModeMenu anchor={menu.anchor} onClose={menu.close} onTestMic={onTestMic} />}
    </div>
  );
}

type VoiceModeMenuProps = Pick<MenuProps, 'anchor' | 'onClose'> & { onTestMic: () => void };

function VoiceModeMenu({ onTestMic, ...menu }: VoiceModeMenuProps) {
  const current = useVoice((voice) => voice.voiceMode);
  const applyVoicePrefs = useVoice((voice) => voice.applyVoicePrefs);
  return (
    <Menu {...menu} modal side="top" width={188} aria-label="语音模式">
      <MenuItem icon={<MicIcon />} end={<GearIcon className="size-4" />} onSelect={onTestMic}>
        试麦
      </MenuItem>
      <MenuLine />
      {MODES.map((voiceMode) => (
        <MenuItem
          key={voiceMode}
          mark="radio"
          checked={voiceMode === current}
          onSelect={() => applyVoicePrefs({ ...getVoicePrefs(), voiceMode })}
        >
          <ModeName mode={voiceMode} />
        </MenuItem>
      ))}
    </Menu>
  );
}

function ModeName({ mode }: { mode: VoiceMode }) {
  const shortcut = useVoice((voice) => voice.pttShortcut);
  if (mode === 'voice-activity') return '语音感应';
  return (
    <span className="flex min-w-0 items-center gap-1 whitespace-nowrap">
      按
      <kbd title={shortcut} className="truncate rounded-[4px] bg-window px-1 font-sans text-hint">
        {shortcut}
      </kbd>
      说话
    </span>
  );
}
