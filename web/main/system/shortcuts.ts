// The global voice shortcuts, which work whichever program has the focus.
import { app, globalShortcut } from 'electron';
import { type Event, IpcChannels } from '../../../bridge/channels.ts';
import type { VoiceShortcuts } from '../../../bridge/payloads.ts';
import { isSafePttShortcut } from '../../../bridge/ptt-shortcut.ts';
import { listen, MAIN_ONLY, sendTo } from '../ipc.ts';
import { lifecycle, shell } from '../shell.ts';

/** The system reports only presses, repeated while the key is held, so a release is inferred by this timeout. */
const KEY_UP_MS = 5000;

/**
 * The talk key in Electron's spelling, set only after it was registered.
 */
let pttShortcut: string | undefined;
/**
 * The pending release, which belongs to the latest press.
 */
let keyUp: NodeJS.Timeout | undefined;
/**
 * Holds only shortcuts that were registered successfully, so a key that another program owns is
 * never unregistered here.
 */
const toggles = new Set<string>();

const sendToMain = (event: Event<undefined>) => sendTo(shell.windows.MainWindow, event);

/**
 * `Ctrl + V` becomes `Control+V`, and `Meta+Shift+M` becomes `Super+Shift+M`. Other names are only
 * trimmed.
 */
const SHELL_NAMES: Record<string, string> = { Ctrl: 'Control', Meta: 'Super' };
const toShellShortcut = (shortcut: string): string =>
  shortcut
    .split('+')
    .map((key) => SHELL_NAMES[key.trim()] ?? key.trim())
    .join('+');

/**
 * Electron returns false for a key that is taken and throws on text it can't parse. Both end as
 * false here, so one bad shortcut doesn't keep the next from being registered.
 */
function registerShortcut(tag: string, shortcut: string, onPress: () => void): boolean {
  try {
    if (globalShortcut.register(shortcut, onPress)) return true;
    console.warn(`[${tag}] 注册全局快捷键 ${shortcut} 失败：可能被其他应用占用`);
  } catch (error) {
    console.warn(`[${tag}] 注册全局快捷键 ${shortcut} 异常:`, error);
  }
  return false;
}

/**
 * The page gets KEY_DOWN for every repeat, not just the first. Each repeat also puts off KEY_UP,
 * which therefore comes 5 s after the last one.
 */
function pttKeyPressed(): void {
  sendToMain(IpcChannels.ptt.KEY_DOWN);
  clearTimeout(keyUp);
  keyUp = setTimeout(() => sendToMain(IpcChannels.ptt.KEY_UP), KEY_UP_MS);
}

/**
 * A refused key leaves the current one in place, but a failed registration leaves no talk key,
 * since the old one is released first.
 */
function registerPttShortcut(text: string): boolean {
  if (!isSafePttShortcut(text)) {
    console.warn('[PTT] 拒绝无修饰单键快捷键:', text);
    return false;
  }
  const shortcut = toShellShortcut(text);
  // Going on with the same key would cancel its pending release, and the page would miss that
  // KEY_UP.
  if (shortcut === pttShortcut && globalShortcut.isRegistered(shortcut)) return true;
  unregisterPttShortcut();
  if (!registerShortcut('PTT', shortcut, pttKeyPressed)) return false;
  pttShortcut = shortcut;
  return true;
}

/**
 * Drops a pending KEY_UP without sending it; a caller that needs one must send it.
 */
function unregisterPttShortcut(): void {
  clearTimeout(keyUp);
  if (pttShortcut) globalShortcut.unregister(pttShortcut);
  pttShortcut = undefined;
}

function registerToggle(text: string | undefined, event: Event<undefined>): void {
  if (!text) return;
  const shortcut = toShellShortcut(text);
  if (registerShortcut('VoiceShortcuts', shortcut, () => sendToMain(event))) toggles.add(shortcut);
}

function registerVoiceShortcuts({ micShortcut, speakerShortcut }: VoiceShortcuts): void {
  // The old shortcuts go first, so that the new set can use the same keys again.
  unregisterVoiceShortcuts();
  registerToggle(micShortcut, IpcChannels.voiceShortcuts.MIC_TOGGLE);
  registerToggle(speakerShortcut, IpcChannels.voiceShortcuts.SPEAKER_TOGGLE);
}

function unregisterVoiceShortcuts(): void {
  for (const shortcut of toggles) globalShortcut.unregister(shortcut);
  toggles.clear();
}

function activatePtt(text = ''): void {
  const shortcut = text.trim() || 'F2';
  const success = registerPttShortcut(shortcut);
  // The page gets back its own spelling, such as `Ctrl + V`, not Electron's.
  sendTo(shell.windows.MainWindow, IpcChannels.ptt.REGISTRATION_RESULT, { shortcut, success });
}

function deactivatePtt(): void {
  unregisterPttShortcut();
  // Ends a press that may still be under way, as its timeout was just cancelled.
  sendToMain(IpcChannels.ptt.KEY_UP);
}

export function registerShortcuts(): void {
  const { ptt, voiceShortcuts } = IpcChannels;
  listen(ptt.ACTIVATE, (_event, text) => activatePtt(text), MAIN_ONLY);
  listen(ptt.DEACTIVATE, deactivatePtt, MAIN_ONLY);
  listen(voiceShortcuts.REGISTER, (_event, shortcuts) => registerVoiceShortcuts(shortcuts), MAIN_ONLY);
  listen(voiceShortcuts.UNREGISTER, unregisterVoiceShortcuts, MAIN_ONLY);

  const release = () => {
    unregisterPttShortcut();
    unregisterVoiceShortcuts();
  };
  // Release the keys for other programs on sign-out.
  lifecycle.on('main-closed', release);
  app.on('will-quit', release);
}
