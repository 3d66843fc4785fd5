/*
 * Connects a share tile to the voice state of its sharer and to the choices in `ScreenShares`, so
 * that the tile itself gets plain values and callbacks.
 */
import { useVoice } from '../../voice/react/use-voice.ts';
import { ScreenShareTile, type ScreenShareTileProps } from './screen-share-tile.tsx';
import type { ScreenShares } from './use-screen-shares.ts';

interface SharedScreenProps
  extends Pick<ScreenShareTileProps, 'participant' | 'mode' | 'compact' | 'fluid' | 'isOwner' | 'onContextMenu'> {
  shares: ScreenShares;
}

/** A `ScreenShareTile` that is wired to the voice engine and to its view's stage. */
export function SharedScreen({ shares, ...tile }: SharedScreenProps) {
  const { id } = tile.participant;
  const isOwn = id === shares.myId;
  const { streamVersion, screenProfile, subscribe } = useVoice((voice) => ({
    streamVersion: voice.shareStreamVersions.get(id),
    screenProfile: isOwn ? voice.screenProfile : null,
    subscribe: voice.subscribeScreenSharer,
  }));
  // The own share has to be tested first: `watched` contains the user's own id too, and the tile
  // would otherwise ask for a remote view of the local screen.
  return (
    <ScreenShareTile
      {...tile}
      subscribeMode={isOwn ? 'local' : shares.watched.includes(id) ? 'live' : 'snapshot'}
      streamVersion={streamVersion}
      screenProfile={screenProfile}
      onSubscribe={() => subscribe(id)}
      onSelect={() => shares.putOnStage(id)}
      onBack={shares.leaveStage}
      onStopShare={() => shares.stop(id)}
      onOpenSettings={() => shares.setSettingsOpen(true)}
    />
  );
}
