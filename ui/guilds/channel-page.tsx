/*
 * Shows one guild: its sidebar, the open channel, room or tab, and the dialogs around them. The
 * address decides what is open, so selecting something goes through the router and comes back as a
 * new channelId. The outer component redirects an address without a channel and holds what must
 * survive a change of guild. The inner one is mounted anew for each guild and joins the guild's
 * queries, its voice members and a GuildVisit, whose methods serve as handlers for the sidebar,
 * the channel view and the create dialog.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { onDemand } from '../kit/on-demand.tsx';
import { useRoute, useRouter } from '../kit/router.ts';
import { createStore, type Store } from '../kit/store.ts';
import { imSession, useIM } from '../messaging/im.ts';
import { CreateChannelModal, EnergySupplyOverlay, InviteShareModal } from '../screens.ts';
import { answerOf, getErrorMessage } from '../service/client.ts';
import { useUser } from '../service/current-user.ts';
import { buildChannelTabPath } from '../service/guild/channel-path.ts';
import { ChannelKind, isGuildOwner } from '../service/guild/guild.ts';
import { guildMembershipQuery, guildQuery, refreshGuild } from '../service/guild/guild-queries.ts';
import { usesOfficialPlayStyle } from '../service/guild/play-style.ts';
import { rememberRecentGuild } from '../service/guild/recent-guilds.ts';
import { getApiGuildsByIdChannelsByCidVoice } from '../service/operations/guilds.ts';
import { queryClient } from '../service/query-client.ts';
import { useVoice, useVoiceSource } from '../voice/react/use-voice.ts';
import { isRoomChannel } from '../voice/rtc/formats.ts';
import {
  allChannels,
  CHANNEL_TAB_MAP,
  type ChannelTree,
  channelTree,
  entranceOf,
  findChannel,
  isChannelTab,
} from './channel-tree.ts';
import { ChannelView } from './channel-view.tsx';
import { GuildPreviewBanner } from './guild-preview-banner.tsx';
import { GuildVisit } from './guild-visit.ts';
import { createGuildVoice } from './guild-voice.ts';
import { ChannelSidebar, categoryChoices } from './sidebar/channel-sidebar.tsx';
import { UniversityVisitorBanner } from './university-visitor-banner.tsx';

/**
 * The panel's module is fetched with a dynamic import, apart from the code of this page.
 */
const ServerLevelPanel = onDemand(async () => (await import('./server-level-panel.tsx')).ServerLevelPanel);

/** What outlives the visit to one guild: the voice channels' passwords, and what is folded away. */
interface Kept {
  passwords: Map<string, string>;
  folded: Store<ReadonlySet<string>>;
}

/**
 * Returning an empty array from flatMap drops a channel, so this filters and maps in one pass.
 * Before the guild has loaded the result is an empty list.
 */
const voiceChannelIds = (channels: ChannelTree | undefined) =>
  channels ? allChannels(channels).flatMap(({ id, type }) => (type === ChannelKind.voice ? id : [])) : [];

/** A guild with the channel, room or tab of the address. Without one it leads on to where the guild wants to be entered. */
export default function ChannelPage() {
  const router = useRouter();
  const { guildId = '', channelId } = useRoute().values;
  // Lives in the outer component because GuildPage is remounted for each guild and would lose it.
  // The initialiser runs once, so the same Map and store are handed on for as long as the page is
  // mounted.
  const [kept] = useState((): Kept => ({ passwords: new Map(), folded: createStore<ReadonlySet<string>>(new Set()) }));

  // Before anything is painted: where the guild is known already, it appears at once.
  useLayoutEffect(() => {
    if (channelId) return;
    // The guild may arrive after the user has moved on. The cleanup clears this flag, so a late
    // answer can't redirect away from the new address.
    let here = true;
    const enter = (target: string) => {
      if (here) void router.replace(buildChannelTabPath(guildId, target, router.get().values));
    };
    // Uses the cached guild if there is one. With retry off, a failed load leads to the recruit
    // tab at once instead of leaving the page blank during further attempts.
    queryClient.ensureQueryData({ ...guildQuery(guildId), retry: false }).then(
      (guild) => enter(entranceOf(guild)),
      () => enter(CHANNEL_TAB_MAP.recruit),
    );
    return () => {
      here = false;
    };
  }, [guildId, channelId, router]);

  // The key makes a change of guild a fresh mount. The state initialisers in GuildPage rely on it:
  // they read guildId once and would otherwise keep serving the previous guild.
  return channelId ? <GuildPage key={guildId} guildId={guildId} channelId={channelId} kept={kept} /> : null;
}

function GuildPage({ guildId, channelId, kept }: { guildId: string; channelId: string; kept: Kept }) {
  const router = useRouter();
  const { data: user } = useUser();
  const { data: guild, error, refetch } = useQuery(guildQuery(guildId));
  // Reads the same cache entry as the query above, reduced to the tree. React Query keeps the
  // parts of a selected result that didn't change, so the effect that depends on channels isn't
  // run by an unrelated change to the guild.
  const { data: channels } = useQuery({ ...guildQuery(guildId), select: channelTree });
  const membership = useQuery(guildMembershipQuery(guildId));
  // Also false while the membership is unknown, which is why the preview banner waits for
  // isLoading as well.
  const isMember = membership.data?.is_member === true;
  useIM();

  /** The address at which the level panel was opened: another one closes it. */
  const [levelsAt, setLevelsAt] = useState<string>();
  // One value for three dialogs, so at most one of them is open at a time.
  const [dialog, setDialog] = useState<'channel' | 'invite' | 'energy'>();
  const closeDialog = () => setDialog(undefined);
  const openEnergySupply = () => setDialog('energy');

  const voice = useVoiceSource();
  // Created in a state initialiser so that there is one instance per mount. The visit, the sidebar
  // and the channel view all get this same object.
  const [members] = useState(() =>
    createGuildVoice(guildId, {
      read: (cid) => answerOf(getApiGuildsByIdChannelsByCidVoice({ path: { id: guildId, cid } })),
      im: imSession,
    }),
  );
  // Built once and kept, so its callbacks must not capture values of a render. They ask the router
  // for the current address on each call. The passwords are the same Map that the sidebar's
  // password handlers write to and look in.
  const [visit] = useState(() => {
    const valuesHere = () => router.get().values;
    return new GuildVisit(guildId, {
      voice,
      members,
      passwords: kept.passwords,
      // Undefined once the address belongs to another guild, so an action that finishes late
      // doesn't take that guild's channel for one of its own.
      shown: () => (valuesHere().guildId === guildId ? valuesHere().channelId : undefined),
      // Clears the level panel by hand because the target may be the channel already in the
      // address. In that case channelId doesn't change, and the panel would stay in front of the
      // channel.
      open(target) {
        setLevelsAt(undefined);
        return router.push(buildChannelTabPath(guildId, target, valuesHere()));
      },
    });
  });

  const isRoom = isRoomChannel(channelId);
  // Neither a room nor a tab, so the id should belong to a channel of the guild: 'recruit' is not
  // plain, '21' is.
  const isPlain = !isRoom && !isChannelTab(channelId);
  // findChannel builds new objects on each call. Without the memo the effect that depends on
  // channel would run after each render. The result is undefined for rooms and tabs, before the
  // guild has loaded, and for an id the guild doesn't have.
  const channel = useMemo(
    () => (guild && isPlain ? findChannel(guild, channelId) : undefined),
    [guild, isPlain, channelId],
  );

  useEffect(() => rememberRecentGuild(guildId), [guildId]);
  // Runs once per mount, and what start returns is what React takes as the cleanup.
  useEffect(members.start, []);
  useEffect(() => members.setChannels(voiceChannelIds(channels)), [members, channels]);
  const isVoice = channel?.type === ChannelKind.voice;
  // Asks for fresh members when a voice channel is opened. With channelId among the dependencies,
  // this also happens on going straight from one voice channel to another.
  useEffect(() => {
    if (isVoice && channelId) members.refresh();
  }, [members, isVoice, channelId]);
  // Remembers the last text channel on the visit. Voice channels, rooms and tabs leave the earlier
  // value in place.
  useEffect(() => {
    if (channel?.type === ChannelKind.text) visit.lastTextChannel = channel.id;
  }, [visit, channel]);
  // Until the name is known the title reads 'ZOVO - 服务器'. The cleanup puts back the plain title
  // when the page is left.
  useEffect(() => {
    document.title = `ZOVO - ${guild?.name || '服务器'}`;
    return () => {
      document.title = 'ZOVO';
    };
  }, [guild?.name]);
  useEffect(() => {
    // The service's word for a private guild and somebody who doesn't belong to it.
    if (getErrorMessage(error, '').includes('私密服务器')) void router.replace('/discover');
  }, [error, router]);

  // A seat in a voice channel that was left over from a membership. Rooms are open to everybody.
  const strandedIn = useVoice((now) => (now.connected && now.guildId === guildId ? now.channelId : null));
  // Needs an explicit false. While the membership is undefined, nobody is taken out of a voice
  // channel.
  const isStranger = membership.data?.is_member === false;
  // Leaves the voice channel only if it belongs to this guild and isn't a room. A failure to leave
  // is swallowed, as nothing here depends on the outcome.
  useEffect(() => {
    if (isStranger && strandedIn && !isRoomChannel(strandedIn))
      voice
        .get()
        .leaveVoice()
        .catch(() => {});
  }, [isStranger, strandedIn, voice]);

  const isOwner = isGuildOwner(guild, user);
  // For a tab such as 'recruit' the channelId is left out, so the invitation names the guild
  // alone.
  const invited = { guildId, guildName: guild?.name, channelId: isPlain || isRoom ? channelId : undefined };
  return (
    <div className="flex h-full flex-col overflow-hidden">
      <UniversityVisitorBanner guild={guild} user={user} />
      <GuildPreviewBanner guildId={guildId} open={!membership.isLoading && !isMember} />
      <div className="flex min-h-0 grow">
        <ChannelSidebar
          guildId={guildId}
          displayGuildId={guild?.sid_enabled ? guild.sid || undefined : undefined}
          guildName={guild?.name}
          channels={channels}
          onRetry={error && !guild ? refetch : undefined}
          activeTab={isChannelTab(channelId) ? channelId : CHANNEL_TAB_MAP.channels}
          activeChannelId={isChannelTab(channelId) ? undefined : channelId}
          guildLevel={guild?.guild_level}
          isOfficial={usesOfficialPlayStyle(guild)}
          isOwner={isOwner}
          myPermissions={guild?.my_permissions}
          voiceChannelMembers={members}
          folded={kept.folded}
          onChannelSelect={visit.selectChannel}
          onTabChange={visit.open}
          onVoicePasswordVerified={(id, password) => kept.passwords.set(id, password)}
          isVoicePasswordRemembered={(id) => kept.passwords.has(id)}
          onGuildChanged={() => void refreshGuild(guildId)}
          onChannelCreated={visit.channelCreated}
          onJoinRoom={visit.joinRoom}
          onLeaveVoice={visit.leaveVoice}
          onOpenServerLevel={() => setLevelsAt(channelId)}
        />
        <div className="min-w-0 grow">
          {levelsAt === channelId ? (
            <ServerLevelPanel
              guildId={guildId}
              memberCount={guild?.member_count}
              onlineCount={guild?.online_count}
              initialBoostScore={guild?.guild_boost_points}
              isMember={isMember}
              onOpenEnergySupply={openEnergySupply}
            />
          ) : (
            <ChannelView
              guildId={guildId}
              guild={guild}
              channelId={channelId}
              channel={channel}
              isOwner={isOwner}
              currentUserId={String(user?.id ?? '')}
              members={members}
              onJoinRoom={visit.joinRoom}
              onCreateChannel={() => setDialog('channel')}
              onInviteFriend={() => setDialog('invite')}
              onOpenEnergySupply={openEnergySupply}
            />
          )}
        </div>
      </div>
      <CreateChannelModal
        open={dialog === 'channel'}
        onClose={closeDialog}
        guildId={guildId}
        categories={categoryChoices(channels?.categories)}
        onSuccess={visit.channelCreated}
      />
      <InviteShareModal
        open={dialog === 'invite'}
        onClose={closeDialog}
        {...invited}
        channelName={isRoom ? '开黑房' : channel?.name}
        targetType={isRoom ? 'voice_room' : isVoice ? 'voice_channel' : isPlain ? 'text_channel' : 'recruit'}
      />
      <EnergySupplyOverlay open={dialog === 'energy'} onClose={closeDialog} />
    </div>
  );
}
