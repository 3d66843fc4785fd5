// The table of all IPC channels between the pages and the main process. The preload script, the handlers and the events
// sent to windows are derived from it, so a wrong name or argument doesn't compile.
import type {
  AcceleratorRuntimeStatus,
  AcceleratorStopResult,
  AccResult,
  AudioCaptureEvents,
  CapturePermission,
  DetectedActivity,
  DownloadRequest,
  HandedTokens,
  InstalledGame,
  NewMessageNotice,
  NodeListResult,
  OverlayEdge,
  PickedImage,
  ProbeData,
  ResumeReason,
  ScreenShareSource,
  ShortcutRegistration,
  SoundingProcess,
  SystemSettings,
  TrayNotificationPayload,
  UpdateInfo,
  UpdateProgress,
  UpdateState,
  VoiceOverlayData,
  VoiceOverlayMember,
  VoiceShortcuts,
  WatchedGame,
} from './payloads.ts';
import { anything, flag, listOf, nullable, number, oneOf, optional, record, type Shape, text } from './shape.ts';

/**
 * Narrows an untyped argument list, as it arrives over IPC, to the channel's tuple, so code that
 * has called the guard can destructure the arguments without casts.
 */
type Accepts<Args extends unknown[]> = (args: unknown[]) => args is Args;

/** One-way message from a page to the main process. */
export interface Send<Args extends unknown[]> {
  /**
   * Tells the channel kinds apart both at run time and in the conditional types below. Without it
   * a `Request`, whose `answer` is never set, would have the same fields as a `Send`.
   */
  kind: 'send';
  /**
   * The string that both ends must agree on. The key in `IpcChannels` is only a handle for code
   * and never travels.
   */
  name: string;
  /**
   * Judges the whole list at once. Bridge methods send without calling it, so a list that doesn't
   * fit is noticed only where the receiver calls it.
   */
  accepts: Accepts<Args>;
}
/** Request from a page, with one response. */
export interface Request<Answer, Args extends unknown[]> {
  /**
   * Makes the bridge method go through `ipcRenderer.invoke` and return a promise; a 'send' channel
   * gives the page nothing back.
   */
  kind: 'request';
  name: string;
  /**
   * Covers the arguments only. The answer has no shape, so its type is a compile-time promise that
   * the answering side has to keep.
   */
  accepts: Accepts<Args>;
  /** Never set: carries the type. */
  answer?: Answer;
}
/** One-way message to one window; dropped when its page has no listener. */
export interface Event<Payload> {
  /**
   * Selects the listener form of a bridge method. An event has no `accepts`, so its payload is
   * typed but not checked at run time.
   */
  kind: 'event';
  /**
   * For capture events the name ends in a subscription id, so those are built by
   * `audioCaptureSubscription` and aren't in the table.
   */
  name: string;
  /** Never set: carries the type. */
  payload?: Payload;
}

/**
 * One shape per argument, in the same order. The `-?` makes the shape of an optional argument
 * compulsory: `[serverId: number, more?: boolean]` needs two shapes, so an argument can't be
 * declared without a check for it.
 */
type ShapesOf<Args extends unknown[]> = { [Place in keyof Args]-?: Shape<Args[Place]> };

/**
 * Runs each shape on the argument at its own place. A missing argument is read as undefined, so it
 * passes only if its shape allows that: with `number, optional(flag)`, `[3]` passes, while `['3']`
 * fails at the first shape. The loop goes over the shapes, not the arguments, so arguments beyond
 * the last shape aren't looked at.
 */
const accepts =
  <Args extends unknown[]>(shapes: ShapesOf<Args>): Accepts<Args> =>
  (args): args is Args =>
    (shapes as Shape<unknown>[]).every((shape, place) => shape(args[place]));

/**
 * A call with just a name, such as `send('window:close')`, gets the empty tuple; its `accepts` has
 * no shapes to run and returns true for any list.
 */
const send = <Args extends unknown[] = []>(name: string, ...shapes: ShapesOf<Args>): Send<Args> => ({
  kind: 'send',
  name,
  accepts: accepts<Args>(shapes),
});
/**
 * `Answer` can't be inferred, because no parameter mentions it, so it is given explicitly.
 * TypeScript then stops inferring `Args` too and uses `[]`: a request with arguments must spell
 * out both types, or its shapes don't compile.
 */
const request = <Answer, Args extends unknown[] = []>(
  name: string,
  ...shapes: ShapesOf<Args>
): Request<Answer, Args> => ({ kind: 'request', name, accepts: accepts<Args>(shapes) });
/**
 * Without a type argument the payload is undefined, and listeners are typed to receive just that.
 * The type exists only at compile time; the returned object holds nothing but the kind and the
 * name.
 */
const event = <Payload = undefined>(name: string): Event<Payload> => ({ kind: 'event', name });

/**
 * Takes its keys from `SystemSettings` but leaves the values unknown, matching the `anything`
 * shapes of `system.SET`. So `{ autoStart: 'yes' }` passes the channel's check, and the handler
 * must test each value before using it. Pages see the stricter `Partial<SystemSettings>` through
 * `packed`.
 */
export type SystemChanges = { [Name in keyof SystemSettings]?: unknown };

/**
 * Prefix shared by the capture requests and the subscription channels, so that both change
 * together. With the id `7`, subscribing to `audio-data` uses
 * `process-audio-capture:on-audio-data`, and its blocks arrive on
 * `process-audio-capture:on-audio-data:7`.
 */
const capture = 'process-audio-capture';

/**
 * Each entry ties a name to its types and run-time shapes, and the compiler holds the tuple and
 * the shapes together. Names must be unique, since they alone route a message. `optional` also
 * lets null through, so `[3, null, 'x']` fits `acc.START`; `number` refuses NaN and infinities.
 * `anything` passes even undefined, which is why those arguments are typed unknown and need
 * narrowing by the receiver. Unlike the other entries, `externalLink` is a channel itself and not
 * a group, which matters to code that walks the table.
 */
export const IpcChannels = {
  auth: {
    SHOW_WINDOW: send('auth:show-window'),
    LOGIN_SUCCESS: send<[tokens: HandedTokens | null]>(
      'auth:login-success',
      nullable(record<HandedTokens>({ access_token: text, refresh_token: text, auto_login: flag })),
    ),
    ALREADY_LOGGED_IN: send('auth:already-logged-in'),
    CONSUME_PENDING_TOKENS: request<HandedTokens | null>('auth:consume-pending-tokens'),
    /** Stops acceleration while its session can still be settled. False: it is still running, so don't sign out. */
    PREPARE_LOGOUT: request<boolean>('auth:prepare-logout'),
    LOGOUT: send('auth:logout'),
    SYNC_TOKEN: send<[token: string]>('auth:sync-token', text),
  },
  update: {
    CHECK: send('update:check'),
    INSTALL: request<boolean>('update:install'),
    STATE: request<UpdateState | null>('update:state'),
    CHECKING: event('update:checking'),
    AVAILABLE: event<UpdateInfo>('update:available'),
    NOT_AVAILABLE: event('update:not-available'),
    ERROR: event<{ message: string }>('update:error'),
    PROGRESS: event<UpdateProgress>('update:progress'),
    DOWNLOADED: event<{ version: string }>('update:downloaded'),
  },
  dialog: {
    OPEN_IMAGE: request<PickedImage | null>('dialog:openImage'),
  },
  pictures: {
    /** The PNG for an SVG, both as data URLs. */
    DRAW_SVG: request<string, [svg: string]>('pictures:draw-svg', text),
  },
  download: {
    FILE: request<void, [file: DownloadRequest]>('download:file', record<DownloadRequest>({ url: text, name: text })),
  },
  externalLink: send<[link: unknown]>('open-external', anything),
  webActivity: {
    OPEN: send<[address: unknown]>('web-activity:open', anything),
  },
  startup: {
    READY: send('startup:ready'),
  },
  screenShare: {
    LIST_SOURCES: request<ScreenShareSource[]>('screenShare:listSources'),
  },
  app: {
    OPEN_IN_MAIN: send<[link: string]>('app:open-in-main', text),
    NAVIGATE: event<string>('app:navigate'),
    RESUMED: event<ResumeReason>('app:resumed'),
  },
  window: {
    MINIMIZE: send('window:minimize'),
    MAXIMIZE: send('window:maximize'),
    IS_MAXIMIZED: request<boolean>('window:isMaximized'),
    CLOSE: send('window:close'),
    CLOSE_REQUESTED: event('window:close-requested'),
    HIDE_TO_TRAY: send('window:hide-to-tray'),
    QUIT: send('window:quit'),
  },
  chat: {
    OPEN: send('chat:open'),
    OPEN_WITH_USER: send<[userId: string]>('chat:open-with-user', text),
    CLOSE: send('chat:close'),
    SELECT_USER: event<string>('chat:select-user'),
  },
  acc: {
    INIT: request<boolean>('acc:init'),
    SET_USER: request<AccResult, [token: string]>('acc:set-user', text),
    GET_NODES: request<NodeListResult | AccResult, [serverId: number, more?: boolean]>(
      'acc:get-nodes',
      number,
      optional(flag),
    ),
    START: send<[serverId: number, nodeId?: number, guid?: string, mode?: number]>(
      'acc:start',
      number,
      optional(number),
      optional(text),
      optional(number),
    ),
    SET_SESSION: send<[sessionId: string, userToken: string, serverId: number]>('acc:set-session', text, text, number),
    STOP: request<AcceleratorStopResult>('acc:stop'),
    GET_STATUS: request<AcceleratorRuntimeStatus>('acc:get-status'),
    DISPOSE: send('acc:dispose'),
    CALLBACK_RESULT: event<AccResult>('acc:callback:result'),
    CALLBACK_PROBE: event<ProbeData>('acc:callback:probe'),
    STATUS_CHANGED: event<AcceleratorRuntimeStatus>('acc:status-changed'),
  },
  gameScan: {
    GET_CACHED: request<InstalledGame[]>('game-scan:getCached'),
    REFRESH: request<InstalledGame[]>('game-scan:refresh'),
    LAUNCH: request<boolean, [target: string]>('game-scan:launch', text),
    PICK_EXECUTABLE: request<string | null>('game-scan:pickExecutable'),
  },
  activity: {
    START: send<[games: WatchedGame[]]>(
      'activity:start',
      listOf(
        record<WatchedGame>({
          gameId: text,
          gameName: text,
          icon: optional(text),
          processNames: listOf(text),
        }),
      ),
    ),
    STOP: send('activity:stop'),
    DETECTED: event<DetectedActivity | null>('activity:detected'),
  },
  system: {
    GET: request<SystemSettings>('system:get'),
    /** Values of the wrong type are ignored. */
    SET: request<SystemSettings, [changes: SystemChanges]>(
      'system:set',
      record<SystemChanges>({ autoStart: anything, minimizeToTray: anything }),
    ),
  },
  notification: {
    NEW_MESSAGE: send<[notice: NewMessageNotice]>(
      'notification:new-message',
      record<NewMessageNotice>({
        conversationID: text,
        userID: optional(text),
        targetType: optional(text),
        targetUrl: optional(text),
        avatar: text,
        name: text,
        text,
      }),
    ),
    FRIEND_REQUEST: send('notification:friend-request'),
    /** No friend request is pending any more. */
    FRIEND_REQUESTS_HANDLED: send('notification:friend-requests-handled'),
    UNREAD_COUNT: send<[unread: number]>('notification:unread-count', number),
  },
  tray: {
    CARD_CLICK: send<[key: string]>('tray:card-click', text),
    FRIEND_REQUEST_CLICK: send('tray:friend-request-click'),
    DISMISS_ALL: send('tray:dismiss-all'),
    MOUSE_ENTER: send('tray:mouse-enter'),
    MOUSE_LEAVE: send('tray:mouse-leave'),
    UPDATE: event<TrayNotificationPayload>('tray:update'),
    READY: send('tray:ready'),
  },
  voiceOverlay: {
    SET_ENABLED: send<[enabled: boolean]>('voice-overlay:set-enabled', flag),
    UPDATE: send<[data: VoiceOverlayData]>(
      'voice-overlay:update',
      record<VoiceOverlayData>({
        connected: flag,
        mode: oneOf('all', 'speaking'),
        editMode: flag,
        members: listOf(
          record<VoiceOverlayMember>({ id: text, name: text, avatar: text, isSpeaking: flag, isMuted: flag }),
        ),
      }),
    ),
    DATA: event<VoiceOverlayData>('voice-overlay:data'),
    READY: send('voice-overlay:ready'),
    /** Resizes the overlay while a grip is dragged; `done` on release. */
    RESIZE: send<[edge: OverlayEdge, height: number, done: boolean]>(
      'voice-overlay:resize',
      oneOf('top', 'bottom'),
      number,
      flag,
    ),
  },
  ptt: {
    ACTIVATE: send<[shortcut?: string]>('ptt:activate', optional(text)),
    DEACTIVATE: send('ptt:deactivate'),
    KEY_DOWN: event('ptt:key-down'),
    KEY_UP: event('ptt:key-up'),
    REGISTRATION_RESULT: event<ShortcutRegistration>('ptt:registration-result'),
  },
  voiceShortcuts: {
    REGISTER: send<[shortcuts: VoiceShortcuts]>(
      'voice-shortcuts:register',
      record<VoiceShortcuts>({ micShortcut: optional(text), speakerShortcut: optional(text) }),
    ),
    UNREGISTER: send('voice-shortcuts:unregister'),
    MIC_TOGGLE: event('voice-shortcuts:mic-toggle'),
    SPEAKER_TOGGLE: event('voice-shortcuts:speaker-toggle'),
  },
  /** These channels have no handler when the audio capture module is missing. */
  audioCapture: {
    IS_PLATFORM_SUPPORTED: request<boolean>(`${capture}:is-platform-supported`),
    CHECK_PERMISSION: request<CapturePermission>(`${capture}:check-permission`),
    REQUEST_PERMISSION: request<CapturePermission>(`${capture}:request-permission`),
    GET_PROCESS_LIST: request<SoundingProcess[]>(`${capture}:get-process-list`),
    START_CAPTURE: request<boolean, [pid: number]>(`${capture}:start-capture`, number),
    STOP_CAPTURE: request<unknown>(`${capture}:stop-capture`),
    IS_CAPTURING: request<boolean>(`${capture}:is-capturing`),
  },
};

/** The channels of one subscription to an event of the capture module. */
export const audioCaptureSubscription = <Name extends keyof AudioCaptureEvents>(name: Name, id = '') => ({
  ON: send<[id: string]>(`${capture}:on-${name}`, text),
  OFF: send<[id: string]>(`${capture}:off-${name}`, text),
  OFF_ALL: send<[event: string]>(`${capture}:off-all`, text),
  EVENT: event<AudioCaptureEvents[Name][0]>(`${capture}:on-${name}:${id}`),
});

/**
 * Short names for the table below. Groups such as `window` and `download` are read through
 * `IpcChannels` instead, so that no module-level constant hides a browser global like `window`.
 */
const { auth, update, app, chat, acc, gameScan, activity, system, notification, tray, voiceOverlay } = IpcChannels;
const { ptt, voiceShortcuts, audioCapture } = IpcChannels;

/**
 * The arguments that a caller passes, which for a packed channel are those of `pack` and not those
 * that travel. That is why `pack` is tested first: a packed channel has `accepts` as well. For
 * `download.file` this gives `[url: string, name: string]`, for the bare `download.FILE` `[file:
 * DownloadRequest]`. Events have neither field and give never.
 */
export type ArgsOf<Channel> = Channel extends { pack: (...args: infer Args) => unknown }
  ? Args
  : Channel extends { accepts: Accepts<infer Args> }
    ? Args
    : never;

/** A bridge method that packs its arguments into the channel's single argument. */
const packed = <Channel extends object, Given extends unknown[]>(
  channel: Channel,
  pack: (...given: Given) => ArgsOf<Channel>[0],
) => ({ ...channel, pack });

/** The globals exposed to every page, besides `ipc`; each method is one channel. */
export const bridgeObjects = {
  updater: {
    getState: update.STATE,
    checkForUpdates: update.CHECK,
    installDownloadedUpdate: update.INSTALL,
    onUpdateChecking: update.CHECKING,
    onUpdateAvailable: update.AVAILABLE,
    onUpdateNotAvailable: update.NOT_AVAILABLE,
    onUpdateError: update.ERROR,
    onUpdateProgress: update.PROGRESS,
    onUpdateDownloaded: update.DOWNLOADED,
  },
  chat: { open: chat.OPEN, openWithUser: chat.OPEN_WITH_USER, close: chat.CLOSE },
  auth: {
    loginSuccess: packed(auth.LOGIN_SUCCESS, (tokens?: HandedTokens | null) => tokens ?? null),
    alreadyLoggedIn: auth.ALREADY_LOGGED_IN,
    showWindow: auth.SHOW_WINDOW,
    prepareLogout: auth.PREPARE_LOGOUT,
    logout: auth.LOGOUT,
    consumePendingTokens: auth.CONSUME_PENDING_TOKENS,
    syncAuthToken: auth.SYNC_TOKEN,
  },
  accelerator: {
    init: acc.INIT,
    setUser: acc.SET_USER,
    getNodes: acc.GET_NODES,
    start: acc.START,
    setSession: acc.SET_SESSION,
    stop: acc.STOP,
    getStatus: acc.GET_STATUS,
    dispose: acc.DISPOSE,
    onResult: acc.CALLBACK_RESULT,
    onProbe: acc.CALLBACK_PROBE,
    onStatusChange: acc.STATUS_CHANGED,
  },
  gameScanner: {
    getCached: gameScan.GET_CACHED,
    refresh: gameScan.REFRESH,
    launch: gameScan.LAUNCH,
    pickExecutable: gameScan.PICK_EXECUTABLE,
  },
  activity: { start: activity.START, stop: activity.STOP, onDetected: activity.DETECTED },
  system: { get: system.GET, set: packed(system.SET, (changes: Partial<SystemSettings>) => changes) },
  screenShare: { listSources: IpcChannels.screenShare.LIST_SOURCES },
  notification: {
    newMessage: notification.NEW_MESSAGE,
    friendRequest: notification.FRIEND_REQUEST,
    friendRequestsHandled: notification.FRIEND_REQUESTS_HANDLED,
    unreadCount: notification.UNREAD_COUNT,
  },
  trayNotification: {
    click: tray.CARD_CLICK,
    clickFriendRequest: tray.FRIEND_REQUEST_CLICK,
    ignore: tray.DISMISS_ALL,
    mouseEnter: tray.MOUSE_ENTER,
    mouseLeave: tray.MOUSE_LEAVE,
    onUpdate: tray.UPDATE,
    ready: tray.READY,
  },
  voiceOverlay: {
    setEnabled: voiceOverlay.SET_ENABLED,
    update: voiceOverlay.UPDATE,
    ready: voiceOverlay.READY,
    resize: voiceOverlay.RESIZE,
    onUpdate: voiceOverlay.DATA,
  },
  windowControl: {
    minimize: IpcChannels.window.MINIMIZE,
    toggleMaximize: IpcChannels.window.MAXIMIZE,
    close: IpcChannels.window.CLOSE,
    hideToTray: IpcChannels.window.HIDE_TO_TRAY,
    quit: IpcChannels.window.QUIT,
    onCloseRequested: IpcChannels.window.CLOSE_REQUESTED,
    isMaximized: IpcChannels.window.IS_MAXIMIZED,
  },
  imageDialog: { openImage: IpcChannels.dialog.OPEN_IMAGE },
  pictures: { drawSvg: IpcChannels.pictures.DRAW_SVG },
  download: {
    file: packed(IpcChannels.download.FILE, (url: string, name: string) => ({ url, name })),
  },
  externalLink: { open: packed(IpcChannels.externalLink, (link: string) => link) },
  webActivity: { open: packed(IpcChannels.webActivity.OPEN, (address: string) => address) },
  appNavigation: { openInMain: app.OPEN_IN_MAIN, onNavigate: app.NAVIGATE },
  appLifecycle: { onResumed: app.RESUMED },
  startup: { ready: IpcChannels.startup.READY },
  chatInternal: { onSelectUser: chat.SELECT_USER },
  pushToTalk: {
    activate: ptt.ACTIVATE,
    deactivate: ptt.DEACTIVATE,
    onKeyDown: ptt.KEY_DOWN,
    onKeyUp: ptt.KEY_UP,
    onRegistrationResult: ptt.REGISTRATION_RESULT,
  },
  voiceShortcuts: {
    register: voiceShortcuts.REGISTER,
    unregister: voiceShortcuts.UNREGISTER,
    onMicToggle: voiceShortcuts.MIC_TOGGLE,
    onSpeakerToggle: voiceShortcuts.SPEAKER_TOGGLE,
  },
  processAudioCapture: {
    isPlatformSupported: audioCapture.IS_PLATFORM_SUPPORTED,
    checkPermission: audioCapture.CHECK_PERMISSION,
    requestPermission: audioCapture.REQUEST_PERMISSION,
    getProcessList: audioCapture.GET_PROCESS_LIST,
    startCapture: audioCapture.START_CAPTURE,
    stopCapture: audioCapture.STOP_CAPTURE,
    isCapturing: audioCapture.IS_CAPTURING,
  },
};

/**
 * Ends just the subscription whose call returned it, even if the same listener was registered
 * twice.
 */
type Unsubscribe = () => void;

/**
 * Reads the type back from the `answer` field that is never set. Testing the kind first keeps
 * sends and events from yielding a type here.
 */
export type AnswerOf<Channel> = Channel extends { kind: 'request'; answer?: infer Answer } ? Answer : never;
/**
 * The type-level twin of `method` in the preload script, with the same three outcomes: subscribe,
 * invoke, send. The script builds its functions from unknown arguments and results, so the
 * compiler doesn't compare the two; a change to one has to be repeated in the other. A listener
 * gets one payload, as the script passes on only the first value of an event.
 */
type Method<Channel> =
  Channel extends Event<infer Payload>
    ? (listener: (payload: Payload) => void) => Unsubscribe
    : Channel extends { kind: 'request' }
      ? (...args: ArgsOf<Channel>) => Promise<AnswerOf<Channel>>
      : (...args: ArgsOf<Channel>) => void;

/**
 * The part of `processAudioCapture` that isn't one method per channel. The preload script writes
 * these two by hand, because each subscription needs a channel of its own; the requests beside
 * them still come from `bridgeObjects`.
 */
interface AudioCaptureListening {
  /**
   * Every call gets a fresh random id and so its own event channel. The returned function removes
   * the page's listener first and then tells the main process to end that id, leaving other
   * subscriptions alone.
   */
  on<Name extends keyof AudioCaptureEvents>(
    event: Name,
    listener: (...args: AudioCaptureEvents[Name]) => void,
  ): Unsubscribe;
  /** Removes all listeners of the event. */
  off(event: keyof AudioCaptureEvents): void;
}

/**
 * Taken from the value, so a method added to `bridgeObjects` appears in `Bridge` without a second
 * declaration. It keeps the signature of each `pack`, on which `ArgsOf` depends.
 */
type BridgeObjects = typeof bridgeObjects;

/** The globals available to a page that runs in the desktop shell. */
export type Bridge = {
  /**
   * A plain value, not a channel, so the preload script exposes it on its own and it has no entry
   * in `bridgeObjects`.
   */
  ipc: { isDesktopShell: true };
} & {
  /**
   * Maps each channel to its method, group by group. `system.set`, for example, becomes a function
   * from `Partial<SystemSettings>` to a promise of the resulting `SystemSettings`.
   */
  [Name in keyof BridgeObjects]: { [Action in keyof BridgeObjects[Name]]: Method<BridgeObjects[Name][Action]> };
} & { processAudioCapture: AudioCaptureListening };
