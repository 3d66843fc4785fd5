/** The state of the basic information form, and the request body built from it. */
import type { SelectOption } from '../../../kit/controls/behaviour/select-search.ts';
import { differences } from '../../../kit/differences.ts';
import { textOf } from '../../../kit/record.ts';
import { ChannelKind, type Guild, type GuildChannel } from '../../../service/guild/guild.ts';

/**
 * Ids are held as text, empty for none. The two files exist only once the user has picked them,
 * since the stored form never sets them.
 */
export interface ServerBasicForm {
  name: string;
  description: string;
  gameId: string;
  accessMode: 'public' | 'private';
  sidEnabled: boolean;
  allowExternalStudents: boolean;
  welcomeChannelId: string;
  bannerFile?: File;
  iconFile?: File;
}

/**
 * Type 1 means private and any other value public. A game id of 0 counts as none, which matches
 * savedGuild, where an empty id becomes Number('') = 0. A missing setting for external students
 * reads as allowed.
 */
export const storedForm = (guild: Guild): ServerBasicForm => ({
  name: guild.name,
  description: textOf(guild.description),
  gameId: textOf(guild.game_id || undefined),
  accessMode: guild.type === 1 ? 'private' : 'public',
  sidEnabled: Boolean(guild.sid_enabled),
  allowExternalStudents: guild.allow_external_students ?? true,
  welcomeChannelId: textOf(guild.welcome_channel_id),
});

/** A hidden guild can't be found by its number, whatever is stored. */
export function editedForm(stored: ServerBasicForm, edits: Partial<ServerBasicForm>): ServerBasicForm {
  // The stored switch is corrected before the edits are applied. If a private guild has sidEnabled
  // true and the only edit is accessMode 'public', the number stays off instead of coming on
  // unasked.
  const form = { ...stored, sidEnabled: stored.sidEnabled && stored.accessMode === 'public', ...edits };
  // Checked again after the edits, because they can make the guild private or turn the number on
  // while it is private.
  return { ...form, sidEnabled: form.sidEnabled && form.accessMode === 'public' };
}

/**
 * The keys of newly uploaded pictures; undefined means that the picture wasn't replaced.
 */
type Uploaded = Pick<Guild, 'cover_image' | 'avatar'>;

/** Always includes name and description; other fields only if they changed. */
export function guildChanges(form: ServerBasicForm, stored: ServerBasicForm, uploaded: Uploaded) {
  const changed = differences(form, stored);
  // Undefined fields are dropped when the body is written as JSON. The game is therefore tested
  // against undefined, not for emptiness: a cleared game is '' and must be sent as 0. The mode is
  // sent as text here, while the guild record holds it as 1 or 0.
  return {
    name: form.name,
    description: form.description,
    game_id: changed.gameId === undefined ? undefined : Number(changed.gameId),
    ...uploaded,
    type: changed.accessMode,
    sid_enabled: changed.sidEnabled,
    allow_external_students: changed.allowExternalStudents,
    welcome_channel_id: changed.welcomeChannelId,
  };
}

/** The record as a save leaves it, so that the form doesn't depend on reading the guild again. */
export const savedGuild = (guild: Guild, form: ServerBasicForm, uploaded: Uploaded, gameName: string): Guild => ({
  ...guild,
  name: form.name,
  description: form.description,
  game_id: Number(form.gameId),
  game_name: form.gameId === storedForm(guild).gameId ? guild.game_name : gameName,
  cover_image: uploaded.cover_image ?? guild.cover_image,
  avatar: uploaded.avatar ?? guild.avatar,
  type: form.accessMode === 'private' ? 1 : 0,
  sid_enabled: form.sidEnabled,
  allow_external_students: form.allowExternalStudents,
  welcome_channel_id: form.welcomeChannelId,
});

/**
 * Pinned channels come first, then those of each category in its own order.
 */
export function welcomeChannelOptions({ top_channels, categories }: Guild): SelectOption[] {
  // Keeps text and announcement channels that have an id and aren't the home channel. The hint
  // says where a channel sits, which tells apart channels of the same name in the flat list.
  const optionsOf = (channels: GuildChannel[], hint: string) =>
    channels
      .filter(
        ({ id, type, is_home }) => id && !is_home && (type === ChannelKind.text || type === ChannelKind.announcement),
      )
      .map(({ id, name }) => ({ value: id, label: name || '未命名频道', hint }));
  return [
    ...optionsOf(top_channels, '置顶频道'),
    ...categories.flatMap(({ name, children }) => optionsOf(children, name || '文字分组')),
  ];
}
