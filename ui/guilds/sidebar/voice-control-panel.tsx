/*
 * Shows the user's current call: its connection state, the channel's name and a button to leave,
 * or nothing while no channel is set. The state comes from `useVoice` through a selector; leaving
 * is delegated to the caller's `onLeaveVoice`.
 */
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { HangUpIcon, SignalIcon } from '../../kit/display/icons.ts';
import { useVoice } from '../../voice/react/use-voice.ts';

/** The call in which the user is, and the way out of it. */
export function VoiceControlPanel({ onLeaveVoice }: { onLeaveVoice: () => Promise<void> }) {
  const { channelId, channelName, connected, leaving } = useVoice((voice) => {
    const { channelId, channelName, connected, leaving } = voice;
    return { channelId, channelName, connected, leaving };
  });
  // Tests the channel and not `connected`, so the panel and its leave button are there while the
  // call is still connecting.
  if (!channelId) return null;
  return (
    <section aria-label="语音" className="m-2 flex shrink-0 items-center gap-2 rounded-m bg-raised px-3 py-2.5">
      <div className="min-w-0 grow">
        <p className={`flex items-center gap-1.5 text-note font-medium ${connected ? 'text-success' : 'text-warning'}`}>
          <SignalIcon className="size-3.75" />
          {connected ? '语音已连接' : '语音连接中'}
        </p>
        <p className="truncate text-hint text-muted">{channelName}</p>
      </div>
      <IconButton label="离开语音" look="danger" tip="top" busy={leaving} onClick={onLeaveVoice}>
        <HangUpIcon />
      </IconButton>
    </section>
  );
}
