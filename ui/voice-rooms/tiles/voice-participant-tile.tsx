import type { MouseEvent } from 'react';
import { MicIcon, MicOffIcon, MoreIcon, SpeakerIcon, SpeakerOffIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { MeritLevelBadge } from '../../service/guild/levels/merit-level-badge.tsx';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { participantStatus, type TileParticipant } from './participant-status.ts';
import { type TileSize, tileBox } from './tile-box.ts';
import { TileButton } from './tile-button.tsx';
import './tiles.css';

interface VoiceParticipantTileProps extends TileSize {
  participant: TileParticipant;
  meritLevelName?: string;
  /** "mic" controls the user's own microphone, "speaker" the playback of this participant. */
  controlKind?: 'mic' | 'speaker';
  micMuted?: boolean;
  onMicClick?: () => void;
  onMenuClick?: (event: MouseEvent) => void;
  onContextMenu?: (event: MouseEvent) => void;
}

const CONTROLS = {
  mic: { on: ['关闭麦克风', MicIcon], off: ['开启麦克风', MicOffIcon] },
  speaker: { on: ['静音该成员', SpeakerIcon], off: ['听取该成员', SpeakerOffIcon] },
} as const;

/** Everything scales with the tile's width, but a name never gets too small to read. */
const SIZES = {
  normal: {
    ring: 'size-[min(154px,33cqw)]',
    avatar: 'size-[min(88px,19cqw)]',
    name: 'text-[16px]',
    button: 'size-8',
    corners: 'inset-x-3 top-3',
  },
  compact: {
    ring: 'size-[min(98px,33cqw)]',
    avatar: 'size-[min(56px,19cqw)]',
    name: 'text-[11px] @min-[220px]:text-[length:min(14px,5cqw)]',
    button: 'size-7',
    corners: 'inset-x-[min(8px,3cqw)] top-[min(8px,3cqw)]',
  },
};

/** A participant of a voice channel or room: avatar, name and audio status. */
export function VoiceParticipantTile(tile: VoiceParticipantTileProps) {
  const { participant, compact = false, meritLevelName, controlKind = 'mic', micMuted = false } = tile;
  const { id, avatar, background } = participant;
  const name = participant.name || id;
  const { speaking } = participantStatus(participant);
  const size = SIZES[compact ? 'compact' : 'normal'];
  const [controlLabel, ControlIcon] = CONTROLS[controlKind][micMuted ? 'off' : 'on'];

  return (
    <article
      aria-label={name}
      onContextMenu={(event) => {
        event.preventDefault();
        tile.onContextMenu?.(event);
      }}
      className={`@container relative rounded-m bg-raised contain-layout contain-size ${tileBox(tile)}`}
    >
      {background && <Picture src={background} className="absolute inset-0 size-full rounded-m object-cover" />}
      <div
        className={`absolute inset-0 flex flex-col items-center justify-center gap-[min(10px,2cqw)] rounded-m bg-linear-to-b px-[4cqw] inset-ring ${background ? 'from-black/30 to-black/80' : 'from-white/3 to-black/8'} ${speaking ? 'inset-ring-2 inset-ring-accent forced-colors:outline-3 forced-colors:-outline-offset-3' : 'inset-ring-white/5'}`}
      >
        <span className={`relative grid shrink-0 place-items-center ${size.ring} ${speaking ? 'speaking-glow' : ''}`}>
          {speaking && <span className="speaking-pulse absolute inset-0 rounded-full border-2 border-accent" />}
          <UserAvatar userId={id} avatar={avatar} className={size.avatar} />
        </span>
        <span className="flex max-w-full items-center gap-1.5">
          <span title={name} className={`truncate font-medium ${size.name} ${speaking ? 'text-white' : 'text-muted'}`}>
            {name}
          </span>
          {meritLevelName && (
            <MeritLevelBadge
              levelName={meritLevelName}
              size={compact ? 'message' : 'compact'}
              className="@max-[180px]:hidden"
            />
          )}
        </span>
      </div>
      <div className={`absolute flex items-start gap-1 ${size.corners}`}>
        <TileButton
          label={controlLabel}
          onClick={tile.onMicClick}
          className={`${size.button} ${micMuted ? 'text-danger-text enabled:hover:text-danger-text' : 'under-pointer'}`}
        >
          <ControlIcon />
        </TileButton>
        <TileButton
          label="打开成员菜单"
          tip={false}
          aria-haspopup="menu"
          onClick={tile.onMenuClick}
          className={`${size.button} under-pointer`}
        >
          <MoreIcon />
        </TileButton>
        <StatusChip participant={participant} compact={compact} />
      </div>
    </article>
  );
}

function StatusChip({ participant, compact }: { participant: TileParticipant; compact: boolean }) {
  const { text, muted } = participantStatus(participant);
  const Icon = muted ? MicOffIcon : MicIcon;
  const tone = participant.serverMute
    ? 'bg-danger/15 text-danger-text'
    : text === '正在说话'
      ? 'bg-accent-soft text-accent'
      : 'bg-black/35 text-muted';
  return (
    <Tooltip label={text}>
      <span
        role="img"
        aria-label={text}
        className={`ml-auto flex h-6 shrink-0 items-center justify-center gap-1 rounded-full text-hint ${compact ? 'w-6 @max-[180px]:size-5' : 'px-2.5'} ${tone}`}
      >
        <Icon className="size-3.5" />
        {!compact && text}
      </span>
    </Tooltip>
  );
}
