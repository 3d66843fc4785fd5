// The IPC payloads between the pages and the main process.

/** The tokens that the login page passes to the main window. */
export interface HandedTokens {
  access_token: string;
  refresh_token: string;
  auto_login: boolean;
}

export interface UpdateInfo {
  version: string;
  currentVersion: string;
  releaseNotes?: string;
}
export interface UpdateProgress {
  bytesPerSecond: number;
  percent: number;
  transferred: number;
  total: number;
}
export type UpdateState =
  | { status: 'available' | 'downloaded'; info: UpdateInfo }
  | { status: 'progress'; info: UpdateInfo; progress: UpdateProgress }
  | { status: 'error'; message: string };

export interface PickedImage {
  dataUrl: string;
  name: string;
}
export interface DownloadRequest {
  url: string;
  name: string;
}
export interface ScreenShareSource {
  id: string;
  name: string;
  type: 'screen' | 'window';
  /** Data URL, at most 320 x 180. */
  thumbnail: string;
  /** Data URL. */
  icon?: string;
  display_id?: string;
}

export type ResumeReason = 'window-focus' | 'window-show' | 'window-restore' | 'system-resume';

export type AcceleratorRuntimeStatus = 'idle' | 'starting' | 'running';
/** A result of the acceleration library: 0 is success, -1 a local failure. */
export interface AccResult {
  code: number;
  msg?: string;
  [field: string]: unknown;
}
export interface AcceleratorNodeEntry {
  id: number;
  nodename: string;
  /** Milliseconds. */
  delay: number;
  [field: string]: unknown;
}
export interface NodeListResult extends AccResult {
  data: { nodesinfo: AcceleratorNodeEntry[]; more: boolean };
}
export interface ProbeData {
  /** Milliseconds. */
  node_delay?: number;
  /** Per cent. */
  node_loss?: number;
  [field: string]: unknown;
}
export interface AcceleratorStopResult {
  ok: boolean;
  error?: string;
}

export interface InstalledGame {
  name: string;
  source: 'steam' | 'registry';
  steamAppId?: string;
  installDir?: string;
  executablePath?: string;
  publisher?: string;
}

/** A game of the catalogue, with the executables by which it is detected. */
export interface WatchedGame {
  gameId: string;
  gameName: string;
  icon?: string | null;
  processNames: string[];
}
export interface DetectedActivity {
  type: 'playing' | 'listening';
  name: string;
  detail?: string;
  icon?: string;
}

export interface SystemSettings {
  autoStart: boolean;
  minimizeToTray: boolean;
}

export interface NewMessageNotice {
  conversationID: string;
  userID?: string;
  targetType?: string;
  targetUrl?: string;
  avatar: string;
  name: string;
  text: string;
}
export interface TrayCard extends Omit<NewMessageNotice, 'conversationID'> {
  /** The conversation's id. */
  key: string;
  type: 'message';
  unread: number;
}
export interface TrayNotificationPayload {
  title: string;
  cards: TrayCard[];
  friendRequestUnread: number;
}

export interface VoiceOverlayMember {
  id: string;
  name: string;
  avatar: string;
  isSpeaking: boolean;
  isMuted: boolean;
}
export type OverlayEdge = 'top' | 'bottom';
export interface VoiceOverlayData {
  connected: boolean;
  mode: 'all' | 'speaking';
  editMode: boolean;
  members: VoiceOverlayMember[];
}

export interface ShortcutRegistration {
  shortcut: string;
  success: boolean;
}
export interface VoiceShortcuts {
  micShortcut?: string;
  speakerShortcut?: string;
}

export interface CapturePermission {
  /** "authorized" means allowed. */
  status: string;
}
export interface SoundingProcess {
  pid: number;
  name: string;
  /** The bytes of a picture, and its format such as "png". */
  icon?: { data: Uint8Array | number[]; format: string };
}
/** A block of captured audio: samples from -1 to 1, interleaved frame by frame. */
export interface CapturedSound {
  buffer: Float32Array | number[];
  sampleRate: number;
  channels: number;
}
/** The events of per-process audio capture, with their arguments. */
export interface AudioCaptureEvents {
  'audio-data': [sound: CapturedSound];
}
