/*
 * Lists the user's guilds as rail entries and marks the selected one and the one whose voice
 * channel the user is connected to. The list component loads the guilds and hands each entry plain
 * values, so that a memoized entry rerenders only when its own values change. Each entry queries
 * its guild's channels itself to count the unread messages. Shadows at the list's edges show that
 * more entries can be scrolled into view.
 */
import { useQuery } from '@tanstack/react-query';
import { memo, useEffect, useRef, useState } from 'react';
import { SpeakerIcon } from '../../kit/display/icons.ts';
import { Spinner } from '../../kit/display/spinner.tsx';
import { UnreadBadge } from '../../kit/display/unread-badge.tsx';
import { disposables } from '../../kit/disposables.ts';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useUnreadForChannels } from '../../messaging/unread-store.ts';
import { myGuildsQuery } from '../../service/first-screen.ts';
import { countedChannels, type Guild } from '../../service/guild/guild.ts';
import { GuildIcon } from '../../service/guild/guild-icon.tsx';
import { guildQuery } from '../../service/guild/guild-queries.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { RailEntry } from './rail-entry.tsx';

interface RailGuildsProps {
  /** The id of the guild that the window shows. */
  selected: string | undefined;
  onOpen: (guildId: string) => void;
}

/** The user's guilds; the list scrolls when they are many. */
export function RailGuilds({ selected, onOpen }: RailGuildsProps) {
  const {
    data: guilds = [],
    isPending,
    isError,
    isFetching,
    refetch,
  } = useQuery({
    ...myGuildsQuery,
    meta: { silent: true },
  });
  // Null while not connected, which equals no guild's id, so no entry gets the speaker mark.
  const inVoice = useVoice(({ connected, guildId }) => (connected ? guildId : null));
  // The entries are memoized, and a handler with a new identity on each render would make them all
  // render again.
  const open = useStable(onOpen);
  const list = useRef<HTMLDivElement>(null);
  const shades = useShades(list, guilds.length);

  // Looks at the list before the query's state, so a failed refetch keeps showing guilds that were
  // loaded earlier. With no guilds there is a spinner at first, a retry button after an error, and
  // nothing for a user who has none.
  if (guilds.length === 0) {
    if (isPending) {
      return (
        <div className="grid h-12.5 shrink-0 place-items-center">
          <Spinner label="服务器列表加载中" />
        </div>
      );
    }
    return isError ? (
      <RailEntry label="服务器列表加载失败，点击重试" disabled={isFetching} onClick={() => refetch()}>
        {isFetching ? <Spinner /> : <span className="text-title text-muted">↻</span>}
      </RailEntry>
    ) : null;
  }
  return (
    <div className="relative flex min-h-12.5 flex-col">
      <div ref={list} className="overflow-y-auto overscroll-contain [scrollbar-width:none]">
        {guilds.map((guild) => (
          <GuildEntry
            key={guild.id}
            guild={guild}
            selected={guild.id === selected}
            inVoice={guild.id === inVoice}
            onOpen={open}
          />
        ))}
      </div>
      {shades.above && <Shade className="top-0 bg-linear-to-b" />}
      {shades.below && <Shade className="bottom-0 bg-linear-to-t" />}
    </div>
  );
}

/**
 * Lies over the entries, so it has to let clicks through to them.
 */
const Shade = ({ className }: { className: string }) => (
  <span className={`pointer-events-none absolute inset-x-0 h-8 from-rail to-transparent ${className}`} />
);

/** Whether the list has content scrolled out of view above and below. */
function useShades(list: React.RefObject<HTMLElement | null>, count: number) {
  const [above, setAbove] = useState(false);
  const [below, setBelow] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list's height changes with the entry count.
  useEffect(() => {
    const element = list.current;
    // The list isn't rendered while there are no guilds. Once the first ones arrive, the count
    // changes and the effect runs again with the element in place.
    if (!element) return;
    const measure = () => {
      // Up to two pixels count as the edge, since scroll positions can be fractional and may not
      // reach it exactly.
      setAbove(element.scrollTop > 2);
      // With 600 pixels of content in a 400 pixel box, scrollTop 150 leaves 50 below and shows the
      // shadow; scrollTop 199 leaves 1 and hides it.
      setBelow(element.scrollHeight - element.clientHeight - element.scrollTop > 2);
    };
    // Measured once up front, because no scroll or resize event need occur before the shadows are
    // first due.
    measure();
    const owned = disposables();
    owned.listen(element, 'scroll', measure, { passive: true });
    owned.listen(window, 'resize', measure);
    return owned.dispose;
  }, [list, count]);
  return { above, below };
}

interface GuildEntryProps {
  guild: Guild;
  selected: boolean;
  inVoice: boolean;
  onOpen: (guildId: string) => void;
}

/**
 * A constant, because an empty array written as the default would be a new one on each render
 * while the channels load.
 */
const NONE: readonly string[] = [];

const GuildEntry = memo(({ guild, selected, inVoice, onOpen }: GuildEntryProps) => {
  // The query's select passes on just the result of countedChannels, which is what the unread
  // count is taken from.
  const { data: channels = NONE } = useQuery({
    ...guildQuery(guild.id),
    staleTime: 60_000,
    refetchOnWindowFocus: false,
    meta: { silent: true },
    select: countedChannels,
  });
  const unread = useUnreadForChannels(channels);
  const icon = guild.avatar?.trim();
  const entry = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // "nearest" scrolls as little as possible and leaves the list alone if the entry is already in
    // view, as after a click on a fully visible one.
    if (selected) entry.current?.scrollIntoView({ block: 'nearest' });
  }, [selected]);
  return (
    <RailEntry
      ref={entry}
      label={guild.name}
      look="picture"
      selected={selected}
      onClick={() => !selected && onOpen(guild.id)}
      // The scroll margin keeps the entry clear of the edge shadows.
      className="scroll-my-8"
      marks={
        <>
          <UnreadBadge count={unread} className="absolute -top-0.75 -right-1.5" />
          {inVoice && (
            <span className="absolute -right-1 -bottom-0.5 grid size-4.5 place-items-center rounded-full bg-success text-rail ring-2 ring-rail">
              <SpeakerIcon className="size-3" strokeWidth={2.4} />
            </span>
          )}
        </>
      }
    >
      <GuildIcon icon={icon} className="size-full" />
    </RailEntry>
  );
});
