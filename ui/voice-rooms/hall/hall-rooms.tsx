/*
 * Shows the hall's room list in whichever state it is: nothing while loading, a retry screen after
 * a failure, a grid of cards, or one of two empty states. The grid measures its own width, derives
 * the number of columns and hands the virtual list whole rows, each identified by the index of its
 * first room.
 */
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { VirtualList } from '../../kit/display/virtual-list.tsx';
import { useElementSize } from '../../kit/hooks/use-element-size.ts';
import type { TeamRoom } from '../../service/room/team-room.ts';
import { RoomCard } from './room-card.tsx';
import type { HallRoomList } from './use-hall-rooms.ts';

/**
 * In pixels. A row takes 214 + 16 = 230, and the gap equals the `gap-4` between cards.
 */
const CARD = { minWidth: 270, height: 214, gap: 16 };
/** The left and right margins together, including the scroll bar. */
const MARGINS = 40;

interface HallRoomsProps extends HallRoomList {
  /** Set while a filter is active. */
  onClearFilters?: () => void;
  onCreate: () => void;
  onJoin: (room: TeamRoom) => Promise<void>;
}

/**
 * The status is checked before the rooms, so a failure is shown even if the list isn't empty.
 */
export function HallRooms({ rooms, status, retry, onClearFilters, onCreate, onJoin }: HallRoomsProps) {
  if (status === 'loading') return null;
  if (status === 'failed') return <FailedState onRetry={retry} className="h-full" />;
  if (rooms.length > 0) return <RoomGrid rooms={rooms} onJoin={onJoin} />;

  const logo = <Picture src="/images/logo-text.svg" className="mb-4 h-14 opacity-16" />;
  // With a filter set, an empty result offers to clear it; without one, the whole area becomes a
  // button for creating a room.
  if (onClearFilters) {
    return (
      <EmptyState
        icon={logo}
        title="没有符合条件的房间"
        hint="换个筛选条件看看，或清空筛选返回全部房间。"
        className="h-full"
      >
        <Button size="s" onClick={onClearFilters}>
          清空筛选
        </Button>
      </EmptyState>
    );
  }
  return (
    <button
      type="button"
      onClick={onCreate}
      className="flex size-full flex-col items-center justify-center text-lead text-muted -outline-offset-4 transition-colors hover:text-text"
    >
      {logo}
      暂无招募房间，快来创建一个房间吧
      <Picture src="/images/slogan.svg" className="mt-4 h-6 opacity-60" />
    </button>
  );
}

/** Virtualised: only visible rows are rendered. */
function RoomGrid({ rooms, onJoin }: Pick<HallRoomsProps, 'rooms' | 'onJoin'>) {
  const [measure, { width }] = useElementSize();
  // One gap is added because n cards have n - 1 gaps. At width 1200 this gives (1200 - 40 + 16) /
  // 286 = 4.1, so four columns; a very narrow area still gets one.
  const columns = Math.max(1, Math.floor((width - MARGINS + CARD.gap) / (CARD.minWidth + CARD.gap)));
  // Ten rooms in four columns start rows at 0, 4 and 8, and the last row holds two.
  const rowStarts = Array.from({ length: Math.ceil(rooms.length / columns) }, (_, row) => row * columns);
  // The outer element is rendered even at width 0, since it is what gets measured; the list waits
  // for a real width.
  return (
    <div ref={measure} className="h-full">
      {width > 0 && (
        <VirtualList
          label="房间"
          overscan={1}
          items={rowStarts}
          itemKey={(start) => start}
          rowHeight={() => CARD.height + CARD.gap}
          className="h-full py-1 pr-3 pl-5 [scrollbar-gutter:stable]"
        >
          {(start) => (
            <div className="grid gap-4" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
              {rooms.slice(start, start + columns).map((room, place) => (
                <RoomCard key={room.id ?? place} room={room} onJoin={onJoin} />
              ))}
            </div>
          )}
        </VirtualList>
      )}
    </div>
  );
}
