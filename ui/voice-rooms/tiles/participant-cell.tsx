import { type MouseEvent, memo } from 'react';
import { sameParts } from '../../kit/same-parts.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { SharedScreen } from '../share/shared-screen.tsx';
import type { ScreenShares } from '../share/use-screen-shares.ts';
import type { TileParticipant } from './participant-status.ts';
import { type TileSize, tileBox } from './tile-box.ts';
import { VoiceParticipantTile } from './voice-participant-tile.tsx';

export interface ParticipantCellProps extends TileSize {
  participant: TileParticipant;
  isOwner: boolean;
  meritLevelName?: string;
  shares: ScreenShares;
  /** Must be stable: a new function re-renders every cell. */
  onMenu: (participant: TileParticipant, event: MouseEvent) => void;
}

/**
 * A participant's grid cell, wired to the voice engine: their tile, their shared screen, or a gap while the share is on
 * the stage. Lists create new records at every change, so the participant is compared by value.
 */
export const ParticipantCell = memo(
  function ParticipantCell(cell: ParticipantCellProps) {
    const { participant, isOwner, shares, compact, fluid, onMenu } = cell;
    if (!shares.sharers.includes(participant.id)) return <PersonTile {...cell} />;
    if (shares.stagedId === participant.id) return <div className={tileBox(cell)} />;
    return (
      <SharedScreen
        mode="preview"
        {...{ participant, isOwner, shares, compact, fluid }}
        onContextMenu={(event) => onMenu(participant, event)}
      />
    );
  },
  ({ participant: before, ...restBefore }, { participant, ...rest }) =>
    sameParts(before, participant) && sameParts(restBefore, rest),
);

function PersonTile({
  participant,
  shares: { myId, tag },
  compact,
  fluid,
  meritLevelName,
  onMenu,
}: ParticipantCellProps) {
  const { id } = participant;
  const isSelf = id === myId;
  const { micMuted, toggleMic, toggleRemoteMute } = useVoice((voice) => ({
    micMuted: isSelf
      ? !voice.micOn && !(voice.voiceMode === 'push-to-talk' && voice.pttArmed)
      : voice.remoteMutedIds.has(id),
    toggleMic: voice.toggleMic,
    toggleRemoteMute: voice.toggleRemoteMute,
  }));
  const toggle = () =>
    isSelf
      ? toggleMic().catch((error) => console.error(`[${tag}] 切换麦克风失败:`, error))
      : toggleRemoteMute(id).catch((error) => console.error(`[${tag}] 远端静音失败:`, error));
  const openMenu = (event: MouseEvent) => onMenu(participant, event);
  return (
    <VoiceParticipantTile
      {...{ participant, compact, fluid, meritLevelName, micMuted }}
      controlKind={isSelf ? 'mic' : 'speaker'}
      onMicClick={toggle}
      onMenuClick={openMenu}
      onContextMenu={openMenu}
    />
  );
}
