/** The requests that add a channel or category to a guild, or save an edited one. */
import { differences } from '../../kit/differences.ts';
import { answerOf } from '../../service/client.ts';
import { READ_WITHIN_MS } from '../../service/fetch-in-time.ts';
import { type ChannelCategory, ChannelKind, type Guild, type GuildChannel } from '../../service/guild/guild.ts';
import { guildCategoriesKey, guildQuery } from '../../service/guild/guild-queries.ts';
import {
  type NewChannel,
  postApiGuildsByIdCategories,
  postApiGuildsByIdChannels,
  postApiGuildsByIdChannelsByCidClone,
  putApiGuildsByIdCategoriesByCid,
  putApiGuildsByIdChannelsByCid,
} from '../../service/operations/guilds.ts';
import { queryClient, readLatest } from '../../service/query-client.ts';
import { createOnce } from '../../service/send-once.ts';
import { findChannel, type SidebarChannel } from '../channel-tree.ts';

/** Adds a channel or category of that name to those that `pick` returns. */
async function add<Entry extends { id: string; name: string }>(
  guildId: string,
  name: string,
  pick: (guild: Guild) => Entry[],
  send: () => Promise<Partial<Entry> | null | undefined>,
) {
  // Taken before sending, as this is what tells a new entry from an old one of the same name.
  const before = queryClient.getQueryData(guildQuery(guildId).queryKey);
  // The second function looks for the entry in the guild, for the case that the request's answer
  // got lost.
  return createOnce(send, async () => {
    // Without an earlier guild in the cache, nothing can be proved new, so the search is skipped
    // and finds nothing.
    const now = before && (await readLatest(guildQuery(guildId), READ_WITHIN_MS));
    // The name alone isn't enough, since names can repeat. If 闲聊 existed with id 7 and the guild
    // now has 7 and 8 of that name, 8 is returned.
    return now && pick(now).find((one) => one.name === name && !pick(before).some(({ id }) => id === one.id));
  });
}

/**
 * A channel sits either at the top level or in a category, so both places are searched for a new
 * one.
 */
const channelsOf = ({ top_channels, categories }: Guild) => [
  ...top_channels,
  ...categories.flatMap(({ children }) => children),
];

export const createChannel = (id: string, body: NewChannel) =>
  add(id, body.name, channelsOf, () => answerOf(postApiGuildsByIdChannels({ path: { id }, body })));

/**
 * The clone is recognised by the name requested for it, which may equal that of the channel it was
 * cloned from.
 */
export const cloneChannel = (id: string, cid: string, name: string) =>
  add(id, name, channelsOf, () => answerOf(postApiGuildsByIdChannelsByCidClone({ path: { id, cid }, body: { name } })));

export const createCategory = (id: string, body: CategoryFields & { name: string }) =>
  add(
    id,
    body.name,
    ({ categories }) => categories,
    () => answerOf(postApiGuildsByIdCategories({ path: { id }, body })),
  );

// An update replaces all fields of the form, so those that the user left alone are read again first. The saved ones are
// put into the cache: the next edit starts from there.

const withFields = <T extends { id: string }>(list: T[], id: string, fields: Partial<T>): T[] =>
  list.map((one) => (one.id === id ? { ...one, ...fields } : one));

type ChannelFields = Pick<GuildChannel, 'name' | 'topic' | 'audio_quality'>;

/**
 * Turns a sidebar channel into the form's fields, so that shown and latest values can be compared
 * with typed ones. A missing topic becomes '', otherwise it would differ from an empty text field.
 * Audio quality is left undefined for anything but voice channels.
 */
const channelFields = ({ name, topic = '', type, audioQuality }: SidebarChannel): ChannelFields => ({
  name,
  topic,
  audio_quality: type === ChannelKind.voice ? audioQuality : undefined,
});

/** `shown` is the channel that the form was filled from. */
export async function updateChannel(guildId: string, shown: SidebarChannel, typed: ChannelFields): Promise<void> {
  const { id } = shown;
  const guild = await readLatest(guildQuery(guildId));
  // Falls back to what the form showed if the guild can't be read or no longer contains the
  // channel.
  const latest = (guild && findChannel(guild, id)) ?? shown;
  // Starts from the latest fields and lays over them those the user changed. Shown 闲聊/旧, typed
  // 闲聊/新 and a latest name of 别人起的 give 别人起的/新, so another manager's rename survives.
  const body = { ...channelFields(latest), ...differences(typed, channelFields(shown)) };
  // Has to succeed before the cache is written; a rejection leaves the cached guild as it was and
  // reaches the caller.
  await answerOf(putApiGuildsByIdChannelsByCid({ path: { id: guildId, cid: id }, body }));
  // Patches both places a channel can be in; lists without this id keep their entries. A guild
  // that isn't cached stays uncached.
  queryClient.setQueryData(
    guildQuery(guildId).queryKey,
    (known) =>
      known && {
        ...known,
        top_channels: withFields(known.top_channels, id, body),
        categories: known.categories.map((one) => ({ ...one, children: withFields(one.children, id, body) })),
      },
  );
}

type CategoryFields = Pick<ChannelCategory, 'name' | 'description'>;

/**
 * A missing description counts as empty, so it isn't taken for an edit when the form's field is
 * empty.
 */
const categoryFields = ({ name, description = '' }: CategoryFields): CategoryFields => ({ name, description });

/**
 * Merges like `updateChannel`: the latest fields first, then the ones that differ between `shown`
 * and `typed`.
 */
export async function updateCategory(
  guildId: string,
  shown: CategoryFields & { id: string },
  typed: CategoryFields,
): Promise<void> {
  const { id } = shown;
  const guild = await readLatest(guildQuery(guildId));
  const latest = guild?.categories.find((one) => one.id === id) ?? shown;
  const body = { ...categoryFields(latest), ...differences(typed, categoryFields(shown)) };
  await answerOf(putApiGuildsByIdCategoriesByCid({ path: { id: guildId, cid: id }, body }));
  // Shared by the two writes below, because categories are cached inside the guild and also as a
  // list of their own. Updating one alone would leave the old name in the other.
  const update = (list: ChannelCategory[]) => withFields(list, id, body);
  queryClient.setQueryData(
    guildQuery(guildId).queryKey,
    (known) => known && { ...known, categories: update(known.categories) },
  );
  queryClient.setQueryData<ChannelCategory[]>(guildCategoriesKey(guildId), (known) => known && update(known));
}
