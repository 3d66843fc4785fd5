/*
 * Shows a guild's open rooms below a filter and lets the user join or create one. A single
 * `HallView` state holds the tab, both filters and the team dialog; the filters feed
 * `useHallRooms`, whose result goes to `HallRooms`. University guilds get a game filter, tabs and
 * a launch dialog leading to the room form or the scheduled board, while others get a tag filter
 * and go straight to the form. The view resets during render when the hall changes. Joined,
 * created and scheduled rooms are all entered through `onJoinRoom`.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { PlusIcon, UserPlusIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { onDemand } from '../../kit/on-demand.tsx';
import { useRoute } from '../../kit/router.ts';
import { CreateRoomDialog } from '../../screens.ts';
import { getErrorMessage } from '../../service/client.ts';
import { getApiGamesOptions } from '../../service/operations/games.ts';
import { type EnterRoom, refreshRooms } from '../../service/room/team-room.ts';
import { useRoomJoin } from '../../service/room/use-room-join.tsx';
import { toast } from '../../service/window/toast-store.ts';
import { EnergyPromoButton } from '../energy-promo-button.tsx';
import { roomGames } from '../room-form/room-games.ts';
import { NO_TAGS } from '../room-form/tag-chips.tsx';
import { TeamLaunchDialog } from '../teams/team-launch-dialog.tsx';
import { HotGameFilter, TagFilter } from './hall-filters.tsx';
import { HallRooms } from './hall-rooms.tsx';
import { useHallRooms } from './use-hall-rooms.ts';

/**
 * The board's module is imported dynamically, apart from the hall's own code.
 */
const ScheduledTeamBoard = onDemand(async () => (await import('../teams/scheduled-team-board.tsx')).ScheduledTeamBoard);

export interface RecruitHallProps {
  channelName?: string;
  guildId: string;
  /** The game that the guild is about. */
  gameId?: number;
  isOfficialCommunity: boolean;
  isUniversityCommunity: boolean;
  onJoinRoom: EnterRoom;
  onOpenEnergySupply?: () => void;
}

const HOT_GAMES = 8;
const TABS = [
  { value: 'now', label: '现在开黑' },
  { value: 'scheduled', label: '预约组队' },
] as const;

interface HallView {
  tab: (typeof TABS)[number]['value'];
  /** The filter of a university guild: a game's name, or empty. */
  game: string;
  /** The filter of every other guild. */
  tags: ReadonlySet<string>;
  /**
   * `launch` asks whether to play now or later; `schedule` opens the form inside the scheduled
   * board.
   */
  dialog?: 'launch' | 'schedule';
}

/**
 * Clears both filters but, when passed to `change`, leaves tab and dialog alone.
 */
const NO_FILTER = { game: '', tags: NO_TAGS };
/**
 * Has no dialog, so setting it as a whole also closes an open one.
 */
const FIRST_VIEW: HallView = { tab: 'now', ...NO_FILTER };

/** A guild's open team-up rooms and, in a university guild, its scheduled teams. */
export function RecruitHall({ channelName = '招募大厅', onJoinRoom, onOpenEnergySupply, ...guild }: RecruitHallProps) {
  const { guildId, gameId, isOfficialCommunity, isUniversityCommunity: isUniversity } = guild;
  const [view, setView] = useState(FIRST_VIEW);
  // Merges into the latest state, so several calls in one handler or render build on each other.
  const change = (changed: Partial<HallView>) => setView((now) => ({ ...now, ...changed }));
  // Separate from `view.dialog`, since the room form is used in both kinds of guild.
  const [creatingRoom, setCreatingRoom] = useState(false);

  // One string to compare instead of three values. It also keys the tag filter, which is thus
  // mounted afresh in another hall.
  const hall = `${guildId} ${gameId} ${isUniversity}`;
  const linkedTeam = useRoute().values.scheduled_team;
  const [last, setLast] = useState<{ hall?: string; linkedTeam?: string }>({});
  // Runs on the first render too, as `last` starts empty, so a link present from the start is
  // honoured.
  if (last.hall !== hall || last.linkedTeam !== linkedTeam) {
    // Must be set here, or the condition would hold again on the next pass and the render would
    // loop. A link that disappears is recorded as well, so the same team can be linked again
    // later.
    setLast({ hall, linkedTeam });
    // A new link within the same hall keeps the filters.
    if (last.hall !== hall) setView(FIRST_VIEW);
    // Has to come after the reset, which would otherwise put the tab back to `now`.
    if (isUniversity && linkedTeam) change({ tab: 'scheduled' });
  }

  const { game, tags } = view;
  // An unset filter is left out of the query altogether, not sent as an empty value.
  const list = useHallRooms(guildId, { ...(game && { game }), ...(tags.size > 0 && { tags: [...tags] }) });
  // Only university guilds load the catalogue, which counts as fresh for 300,000 ms, or five
  // minutes.
  const catalogue = useQuery({ ...getApiGamesOptions(), enabled: isUniversity, staleTime: 300_000 });
  // Used for the filter chips and also offered to the scheduled board.
  const hotGames = roomGames(catalogue.data?.data).slice(0, HOT_GAMES);
  // The prompt returned here must be rendered below for rooms that ask for a password.
  const [join, passwordPrompt] = useRoomJoin({
    enter: (room) => onJoinRoom(room.id, room.room_name),
    onRefused: (error) => toast('error', getErrorMessage(error, '加入房间失败')),
  });
  const showsBoard = view.tab === 'scheduled';
  // The key is given explicitly: a spread `undefined` overwrites the old dialog, whereas a missing
  // key would keep it.
  const closeDialog = () => change({ dialog: undefined });
  // Switches the tab as well, because the form is part of the board and can't open without it.
  const schedule = () => change({ tab: 'scheduled', dialog: 'schedule' });

  return (
    <div className="flex h-full flex-col">
      <header className="flex h-12 shrink-0 items-center gap-2.5 border-b border-line px-5 beside-badge:pr-46">
        <UserPlusIcon className="text-accent" />
        <h1 className="text-[20px] font-bold whitespace-nowrap">{channelName}</h1>
        <Tag tone="quiet">{showsBoard ? '提前约队友' : `${list.rooms.length}个房间`}</Tag>
        {onOpenEnergySupply && <EnergyPromoButton onOpen={onOpenEnergySupply} />}
        <Button
          look="primary"
          size="s"
          onClick={() => (isUniversity ? change({ dialog: 'launch' }) : setCreatingRoom(true))}
          className="ml-auto h-8"
        >
          <PlusIcon />
          {isUniversity ? '发起组队' : '创建房间'}
        </Button>
      </header>
      {isUniversity ? (
        <>
          <HotGameFilter
            games={hotGames}
            loading={catalogue.isLoading}
            selected={game}
            onChange={(name) => change({ game: name })}
          />
          <Tabs
            label="组队方式"
            tabs={TABS}
            value={view.tab}
            onChange={(tab) => change({ tab })}
            className="mx-5 mt-3 shrink-0 border-b border-line"
          />
        </>
      ) : (
        <TagFilter key={hall} gameId={gameId} selected={tags} onChange={(selected) => change({ tags: selected })} />
      )}
      <div className={`min-h-0 grow ${isUniversity ? 'mt-3' : 'mt-2'}`}>
        {showsBoard ? (
          <ScheduledTeamBoard
            key={guildId}
            guildId={guildId}
            games={hotGames}
            selectedGameName={game || undefined}
            createOpen={view.dialog === 'schedule'}
            onCreate={schedule}
            onCloseCreate={closeDialog}
            onCreated={() => change(NO_FILTER)}
            onJoinRoom={(roomId, roomName) => {
              // Not awaited, so entering the room doesn't wait for the refreshed list.
              void refreshRooms();
              return onJoinRoom(roomId, roomName);
            }}
          />
        ) : (
          <HallRooms
            {...list}
            onClearFilters={game || tags.size > 0 ? () => change(NO_FILTER) : undefined}
            onCreate={() => setCreatingRoom(true)}
            onJoin={join}
          />
        )}
      </div>
      {view.dialog === 'launch' && (
        <TeamLaunchDialog
          onClose={closeDialog}
          onSchedule={schedule}
          onNow={() => {
            // Closes the launch dialog in the same update that opens the room form, so the two
            // don't overlap.
            change({ tab: 'now', dialog: undefined });
            setCreatingRoom(true);
          }}
        />
      )}
      <CreateRoomDialog
        open={creatingRoom}
        onClose={() => setCreatingRoom(false)}
        guildId={guildId}
        gameId={gameId}
        lockGameSelection={isOfficialCommunity && !isUniversity}
        onSuccess={(roomId, roomName) => onJoinRoom(roomId, roomName)}
      />
      {passwordPrompt}
    </div>
  );
}
