/*
 * Draws one shared screen, either as a card in the grid or enlarged on the stage. The subscribe
 * mode decides what is visible: still pictures in snapshot mode, otherwise the live stream inside
 * the host element, with a placeholder until either has something to show. The bar at the bottom
 * offers the actions that suit the mode and hands them to the parent's callbacks. Full screen and
 * picture-in-picture belong to the stage and are controlled through one video object that frame
 * and bar share.
 */
import type { MouseEvent } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import {
  ArrowLeftIcon,
  ExpandIcon,
  GearIcon,
  MonitorIcon,
  PictureInPictureIcon,
  ScreenOffIcon,
} from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import type { VoiceParticipant } from '../../voice/participants.ts';
import type { VoiceState } from '../../voice/voice.ts';
import { type TileSize, tileBox } from '../tiles/tile-box.ts';
import {
  OwnerMark,
  ScreenShareBadge,
  ScreenSharePlaceholder,
  ScreenShareQualityChip,
  ScreenShareTileButton,
} from './screen-share-marks.tsx';
import { ScreenShareTileMenu } from './screen-share-tile-menu.tsx';
import { shareQuality } from './share-quality.ts';
import { type SubscribeMode, useSharePicture } from './use-share-picture.ts';
import { useStageVideo } from './use-stage-video.ts';

export interface ScreenShareTileProps extends TileSize {
  participant: VoiceParticipant;
  /** A card in the grid, or the enlarged picture that fills its parent. */
  mode: 'preview' | 'stage';
  /** This share is also on the stage. */
  isActive?: boolean;
  isOwner?: boolean;
  /**
   * Besides the picture, this picks the wording and the actions: 'local' is the user's own share,
   * and 'snapshot' one that isn't being watched yet.
   */
  subscribeMode: SubscribeMode;
  streamVersion?: number;
  /**
   * Read only on the stage, for the quality chips.
   */
  screenProfile?: VoiceState['screenProfile'];
  /**
   * A card's main button calls this when the share is already live, and onSubscribe when it shows
   * stills.
   */
  onSelect?: () => void;
  onSubscribe?: () => void;
  onBack?: () => void;
  /**
   * Ends the user's own share or stops watching another's; the stage button and the menu both call
   * it.
   */
  onStopShare?: () => void;
  onOpenSettings?: () => void;
  onContextMenu?: (event: MouseEvent) => void;
}

/** A participant's shared screen. */
export function ScreenShareTile(tile: ScreenShareTileProps) {
  const { participant, subscribeMode, streamVersion = 0 } = tile;
  const onStage = tile.mode === 'stage';
  // The stage ignores compact, even if the parent passes it.
  const compact = !onStage && Boolean(tile.compact);
  // The id stands in for a missing name, so labels and the bar are never blank because of it.
  const name = participant.name || participant.id;
  const showsStills = subscribeMode === 'snapshot';
  // The host element is rendered in every mode and only made transparent for stills, so its ref
  // stays attached when the mode changes.
  const { host, streamReady, snapshot } = useSharePicture(participant.id, subscribeMode, streamVersion);
  // The second argument stays false for cards and until the stream is ready.
  const video = useStageVideo(host, onStage && streamReady, `${name} 的屏幕共享`);

  // Stills and stream each have their own test for the placeholder, so a stream that is ready
  // doesn't remove it in snapshot mode. During picture-in-picture a notice replaces the chips and
  // the bar, but the back button remains.
  const frame = (
    <article
      aria-label={`${name}的屏幕共享`}
      onContextMenu={(event) => {
        // The browser's menu is suppressed even when the parent passes no handler.
        event.preventDefault();
        tile.onContextMenu?.(event);
      }}
      className={`@container relative overflow-hidden rounded-m bg-black ${onStage ? 'aspect-video w-[min(100cqw,100cqh*16/9)]' : tileBox(tile)} ${onStage || tile.isActive ? '' : 'outline -outline-offset-1 outline-white/10'}`}
    >
      <div ref={host} className={`absolute inset-0 bg-black ${showsStills ? 'opacity-0' : ''}`} />
      {showsStills && snapshot && (
        <Picture src={snapshot} loading="eager" className="absolute inset-0 size-full object-contain" />
      )}
      {!(showsStills ? snapshot : streamReady) && (
        <ScreenSharePlaceholder participant={participant} compact={compact} />
      )}
      {!onStage && <ScreenShareBadge compact={compact} />}
      {video.inPictureInPicture ? (
        <EmptyState
          icon={<PictureInPictureIcon />}
          title="画面正在画中画窗口播放"
          className="absolute inset-0 bg-panel"
        >
          <Button onClick={video.togglePictureInPicture}>返回主窗口</Button>
        </EmptyState>
      ) : (
        <>
          {onStage && (
            <div className="absolute top-3 right-3 flex gap-1.5">
              {shareQuality(tile.screenProfile).map((text, place) => (
                <ScreenShareQualityChip key={text} highlighted={place === 0}>
                  {text}
                </ScreenShareQualityChip>
              ))}
            </div>
          )}
          <BottomBar {...tile} name={name} compact={compact} video={video} />
        </>
      )}
      {onStage && (
        <ScreenShareTileButton round label="返回" tip="bottom" onClick={tile.onBack} className="absolute top-3 left-3">
          <ArrowLeftIcon />
        </ScreenShareTileButton>
      )}
    </article>
  );
  // The wrapper is the size container for the frame's width, the smaller of 100cqw and
  // 100cqh*16/9. With 1600 by 720 px inside the padding that is 1280, so the 16:9 picture just
  // fits the height. A card needs no wrapper, as tileBox sizes it.
  return onStage ? <div className="grid size-full place-items-center px-8 [container-type:size]">{frame}</div> : frame;
}

interface BottomBarProps extends ScreenShareTileProps {
  name: string;
  compact: boolean;
  /**
   * The tile's own video object, passed down so that the bar's buttons act on the same picture as
   * the notice.
   */
  video: ReturnType<typeof useStageVideo>;
}

/**
 * The callbacks are gathered in on. The bar unmounts during picture-in-picture, so a menu that was
 * open doesn't come back with it.
 */
function BottomBar({ name, compact, video, mode, subscribeMode, isOwner, ...on }: BottomBarProps) {
  const menu = usePopup();
  const onStage = mode === 'stage';
  // Turns 'stop watching' into 'stop sharing' on the button and, through isLocalMode, in the menu.
  const isLocal = subscribeMode === 'local';
  // Applies to the options button and the card's main button; the stage's other buttons keep their
  // default size.
  const size = compact ? 's' : 'm';
  return (
    <div
      className={`absolute inset-x-0 bottom-0 flex items-center bg-linear-to-b from-transparent ${onStage ? 'to-window' : 'to-black/75'} ${compact ? 'gap-1 p-[min(8px,3cqw)] pt-4 text-hint' : 'gap-2 p-3 pt-10'}`}
    >
      {isOwner && <OwnerMark compact={compact} />}
      <span title={name} className="grow truncate font-medium text-white">
        {onStage ? `${name}的屏幕共享` : name}
      </span>
      <ScreenShareTileButton label="共享选项" size={size} aria-haspopup="menu" onClick={menu.toggle}>
        <GearIcon />
      </ScreenShareTileButton>
      {onStage ? (
        <>
          <ScreenShareTileButton label="全屏" onClick={video.toggleFullscreen}>
            <ExpandIcon />
          </ScreenShareTileButton>
          <ScreenShareTileButton label="画中画" onClick={video.togglePictureInPicture}>
            <PictureInPictureIcon />
          </ScreenShareTileButton>
          <ScreenShareTileButton
            label={isLocal ? '停止屏幕分享' : '停止观看'}
            ignoreDoubleClick
            onClick={on.onStopShare}
          >
            <ScreenOffIcon />
          </ScreenShareTileButton>
        </>
      ) : (
        <ScreenShareTileButton
          label={subscribeMode === 'snapshot' ? '观看共享' : '放大画面'}
          size={size}
          onClick={subscribeMode === 'snapshot' ? on.onSubscribe : on.onSelect}
        >
          <MonitorIcon />
        </ScreenShareTileButton>
      )}
      {menu.anchor && (
        <ScreenShareTileMenu
          anchor={menu.anchor}
          isLocalMode={isLocal}
          onClose={menu.close}
          onOpenSettings={on.onOpenSettings}
          onStopShare={on.onStopShare}
        />
      )}
    </div>
  );
}
