// The small overlays on a shared screen.
import type { IconButtonProps } from '../../kit/controls/icon-button.tsx';
import { UserIcon } from '../../kit/display/icons.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import type { VoiceParticipant } from '../../voice/participants.ts';
import { TileButton } from '../tiles/tile-button.tsx';

/**
 * Covers the whole tile, so it needs a positioned parent. Compact sizes follow the width of the
 * nearest container: in a 200 px tile the avatar is 19% of that, 38 px, instead of 56. In
 * containers up to 220 px wide the text is hidden from view but still read by screen readers.
 */
export function ScreenSharePlaceholder({ participant, compact }: { participant: VoiceParticipant; compact: boolean }) {
  return (
    <div className="absolute inset-0 flex flex-col items-center justify-center gap-[min(16px,4cqw)] bg-raised">
      <UserAvatar
        userId={participant.id}
        avatar={participant.avatar}
        className={`rounded-full ring-2 ring-white/15 ${compact ? 'size-[min(56px,19cqw)]' : 'size-20'}`}
      />
      <p className={`text-muted @max-[220px]:sr-only ${compact ? 'text-hint' : ''}`}>正在共享屏幕</p>
    </div>
  );
}

export function ScreenShareBadge({ compact }: { compact: boolean }) {
  // The compact inset shrinks with the tile: 3% of 200 px is 6 px, and it stops growing at 8.
  const size = compact
    ? 'top-[min(8px,3cqw)] right-[min(8px,3cqw)] px-1.5 text-[11px]'
    : 'top-3 right-3 px-2 py-0.5 text-hint';
  return <span className={`absolute rounded-[4px] bg-accent font-medium text-on-accent ${size}`}>屏幕共享</span>;
}

export function ScreenShareQualityChip({ highlighted, children }: { highlighted: boolean; children: string }) {
  const tone = highlighted ? 'bg-accent text-on-accent' : 'bg-black/55 text-text';
  return <span className={`rounded-[4px] px-2 py-0.5 text-hint font-medium ${tone}`}>{children}</span>;
}

/**
 * The icon has no text, so the role and label give screen readers its meaning.
 */
export function OwnerMark({ compact }: { compact: boolean }) {
  return (
    <span
      role="img"
      aria-label="所有者"
      className={`grid shrink-0 place-items-center rounded-[4px] bg-warning text-window ${compact ? 'size-4' : 'size-5'}`}
    >
      <UserIcon strokeWidth={2.5} className="size-3/4" />
    </span>
  );
}

/** A right click on this button doesn't open the participant menu. */
export function ScreenShareTileButton(button: IconButtonProps) {
  // The tip stands before the spread, so a caller can replace it, as the stage's back button does.
  // The handler stands after it, so a caller's own onContextMenu has no effect.
  return (
    <TileButton
      tip="top"
      {...button}
      onContextMenu={(event) => {
        // Keeps the browser's own menu from opening.
        event.preventDefault();
        // Keeps the event from reaching the tile around the button, whose handler opens the
        // participant menu.
        event.stopPropagation();
      }}
    />
  );
}
