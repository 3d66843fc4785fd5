import { useEffect, useState } from 'react';
import { useRouter } from '../../kit/router.ts';
import { imSession } from '../../messaging/session/im.ts';
import { answerOf } from '../../service/client.ts';
import { buildChannelTabPath } from '../../service/guild/channel-path.ts';
import { ChannelKind } from '../../service/guild/guild.ts';
import { getApiGuildsByIdChannelsByCidVoice } from '../../service/operations/guilds.ts';
import { useVoiceSource } from '../../voice/react/use-voice.ts';
import { allChannels, type ChannelTree, type SidebarChannel } from '../channel-tree.ts';
import { GuildVisit } from './guild-visit.ts';
import { createGuildVoice, type GuildVoice } from './guild-voice.ts';

interface Visited {
  guildId: string;
  /** The guild's channels and the open channel; undefined while loading. */
  channels?: ChannelTree;
  channel?: SidebarChannel;
  passwords: Map<string, string>;
  /** Called before the page shows another channel, room or tab, or the same one again. */
  onOpen: () => void;
}

/** Creates the page's actions and the voice member lists for one guild, for as long as the page shows it. */
export function useGuildVisit({ guildId, channels, channel, passwords, onOpen }: Visited): {
  visit: GuildVisit;
  members: GuildVoice;
} {
  const router = useRouter();
  const voice = useVoiceSource();
  const [{ visit, members }] = useState(() => {
    const members = createGuildVoice(guildId, {
      read: (cid, signal) => answerOf(getApiGuildsByIdChannelsByCidVoice({ path: { id: guildId, cid }, signal })),
      im: imSession,
    });
    const valuesHere = () => router.get().values;
    const visit = new GuildVisit(guildId, {
      voice,
      members,
      passwords,
      shown: () => (valuesHere().guildId === guildId ? valuesHere().channelId : undefined),
      open(target) {
        onOpen();
        return router.push(buildChannelTabPath(guildId, target, valuesHere()));
      },
    });
    return { visit, members };
  });

  useEffect(members.start, []);
  useEffect(() => {
    const all = channels ? allChannels(channels) : [];
    members.setChannels(all.filter(({ type }) => type === ChannelKind.voice).map(({ id }) => id));
  }, [members, channels]);
  useEffect(() => {
    if (channel?.type === ChannelKind.voice) members.refresh();
    if (channel?.type === ChannelKind.text) visit.lastTextChannel = channel.id;
  }, [members, visit, channel?.type, channel?.id]);

  return { visit, members };
}
