import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ExitIcon, SignalIcon } from '../../kit/display/icons.ts';
import { useRouter } from '../../kit/router.ts';
import { connectedVoicePath } from '../../service/companion/voice-path.ts';
import { useVoice } from '../react/use-voice.ts';

interface PanelHeaderProps {
  guildId: string;
  activeChannelId?: string;
  onLeave: () => void;
}

const LAYOUT = 'flex min-w-0 grow items-center gap-2 rounded-s px-1.5 py-0.5 text-left';

/** The call's location, with a link to it and the leave button. */
export function PanelHeader({ guildId, activeChannelId, onLeave }: PanelHeaderProps) {
  const router = useRouter();
  const { connecting, name, returnPath } = useVoice(({ connecting, channelName, guildId: guild, channelId }) => {
    const viewed = guild === guildId && channelId === activeChannelId;
    const returnPath = !connecting && !viewed && guild && channelId ? connectedVoicePath(guild, channelId) : undefined;
    return { connecting, name: channelName ?? '', returnPath };
  });
  const lines = (
    <span className="min-w-0 grow">
      <span
        className={`flex items-center gap-1.5 text-note font-medium ${connecting ? 'text-warning' : 'text-success'}`}
      >
        {!connecting && <SignalIcon className="size-3.75" />}
        {connecting ? '连接中' : '语音已连接'}
      </span>
      <span className="block h-4.5 truncate text-hint text-muted">{name}</span>
    </span>
  );
  return (
    <div className="flex items-center gap-1">
      {returnPath ? (
        <button
          type="button"
          title="返回语音频道"
          aria-label={`返回语音频道 ${name}`}
          onClick={() => router.push(returnPath)}
          className={`${LAYOUT} transition-colors hover:bg-hover`}
        >
          {lines}
          <span className="shrink-0 text-hint text-muted">返回</span>
        </button>
      ) : (
        <div className={LAYOUT}>{lines}</div>
      )}
      <IconButton
        label="离开语音"
        tip="top"
        onClick={onLeave}
        className="text-danger-text enabled:hover:bg-danger/15 enabled:hover:text-danger-text"
      >
        <ExitIcon />
      </IconButton>
    </div>
  );
}
