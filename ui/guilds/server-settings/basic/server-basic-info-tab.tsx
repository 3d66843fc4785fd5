/*
 * Edits a guild's basic information as a layer of edits over the stored record. Each render
 * derives the form, the differences and the preview from those two, so there is no second copy to
 * keep in step. Saving uploads the pictures, reads the guild again, replays the differences over
 * it, sends the result and writes it to the query cache. Only then are the saved edits removed,
 * and input typed during the save survives.
 */
import type { ReactNode } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Field } from '../../../kit/controls/field.tsx';
import { Labelled } from '../../../kit/controls/labelled.tsx';
import { Select } from '../../../kit/controls/select.tsx';
import { TextArea } from '../../../kit/controls/text-area.tsx';
import { UnsavedChangesBar } from '../../../kit/controls/unsaved-changes-bar.tsx';
import { differences } from '../../../kit/differences.ts';
import { Picture } from '../../../kit/display/picture.tsx';
import { useKeptState } from '../../../kit/hooks/use-kept-state.ts';
import { useObjectUrl } from '../../../kit/hooks/use-object-url.ts';
import { textOf } from '../../../kit/record.ts';
import { answerOf } from '../../../service/client.ts';
import type { Guild } from '../../../service/guild/guild.ts';
import { guildKey, guildLists, guildQuery } from '../../../service/guild/guild-queries.ts';
import { putApiGuildsById } from '../../../service/operations/guilds.ts';
import {
  DEFAULT_GUILD_AVATAR,
  DEFAULT_GUILD_COVER,
  guildAvatarUrl,
  guildCoverUrl,
} from '../../../service/pictures/cdn-url.ts';
import { pickImage } from '../../../service/pictures/pick-image.ts';
import { uploadStorageFile } from '../../../service/pictures/upload.ts';
import { queryClient, readLatest, refreshQueries } from '../../../service/query-client.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { useGameOptions } from '../../use-game-options.ts';
import { useLastingSave } from '../lasting-save.ts';
import { BAR_PLACE, TabPage } from '../tab-page.tsx';
import { AccessSettings } from './access-settings.tsx';
import { LinkedGamePicker } from './linked-game-picker.tsx';
import { PreviewCard } from './preview-card.tsx';
import {
  editedForm,
  guildChanges,
  type ServerBasicForm,
  savedGuild,
  storedForm,
  welcomeChannelOptions,
} from './server-basic-form.ts';

/**
 * Without a file it gives undefined, so an unchanged picture is neither uploaded nor sent.
 */
const upload = async (file?: File) => file && (await uploadStorageFile(file, 'guild')).objectKey;

/**
 * Picking only hands the file to the parent as an edit; the upload waits until the form is saved.
 * The children are the preview.
 */
function ImageChoice(props: { label: string; hint: string; onPick: (file: File) => void; children: ReactNode }) {
  const pick = async () => {
    const file = await pickImage();
    // If no file comes back, an earlier pick stays in place.
    if (file) props.onPick(file);
  };
  return (
    <div className="flex items-center justify-between gap-4">
      <div>
        <p className="text-note text-muted">{props.label}</p>
        <p className="mb-2 text-hint text-faint">{props.hint}</p>
        <Button size="s" onClick={pick}>
          更改{props.label}
        </Button>
      </div>
      {props.children}
    </div>
  );
}

export function ServerBasicInfoTab({ guild }: { guild: Guild }) {
  // Only the edits are kept in state, so refetching the guild doesn't discard typed input.
  const [edits, setEdits, keep] = useKeptState(`guild ${guild.id}`, (): Partial<ServerBasicForm> => ({}));
  // Merges into the latest edits rather than those of this render, so two changes made before the
  // next render are both kept.
  const edit = (changes: Partial<ServerBasicForm>) => setEdits((now) => ({ ...now, ...changes }));
  // Derived afresh from the guild, so a refetch shows through in the fields that the user hasn't
  // edited.
  const stored = storedForm(guild);
  const form = editedForm(stored, edits);
  // Holds what differs, not what was touched. Typing a name from "A" to "AB" and back leaves an
  // edit but no difference, so the bar for unsaved changes disappears.
  const changes = differences(form, stored);
  // A picked file is previewed from memory and takes precedence over the stored cover.
  const banner = useObjectUrl(form.bannerFile) ?? guildCoverUrl(guild.cover_image);
  const icon = useObjectUrl(form.iconFile) ?? guildAvatarUrl(guild.avatar);
  const { data: games = [] } = useGameOptions();
  // An unchanged game uses the name stored with the guild and needs no list. A newly chosen one is
  // looked up in the options, and the name is empty if the choice was cleared or isn't found.
  const gameName =
    form.gameId === stored.gameId
      ? textOf(guild.game_name)
      : (games.find(({ value }) => value === form.gameId)?.label ?? '');

  // A run works with the form, changes and edits of the render that created it; later input isn't
  // part of it.
  const [save] = useLastingSave(`guild ${guild.id}`, async () => {
    const isSaved = await withToast({ done: '保存成功', failed: '保存失败' }, async () => {
      // The uploads run one after the other, before the guild is touched, so a failed upload ends
      // the save with the guild's record unchanged.
      const uploaded = { cover_image: await upload(form.bannerFile), avatar: await upload(form.iconFile) };
      // Someone else may have changed the guild since this form was drawn. The guild already at
      // hand serves if the read gives nothing.
      const latest = storedForm((await readLatest(guildQuery(guild.id))) ?? guild);
      // Replays only the user's differences. If the user changed the name while another person
      // changed the description from "a" to "b", the form still holds "a" but this holds "b". That
      // matters because the description is always sent, and sending the form itself would put "a"
      // back.
      const saved = editedForm(latest, changes);
      // Compared with the latest record, so an optional field that already has the wanted value
      // isn't sent.
      const body = guildChanges(saved, latest, uploaded);
      await answerOf(putApiGuildsById({ path: { id: guild.id }, body }));
      // Updates the cached record at once, so the form shows the saved values when the edits go.
      // With nothing cached the updater returns undefined, and the cache is left alone.
      queryClient.setQueryData(
        guildQuery(guild.id).queryKey,
        (known) => known && savedGuild(known, saved, uploaded, gameName),
      );
      // Removes the edits that were saved and keeps those made since. If "B" was being saved as
      // the name and the user has typed "C" meanwhile, the name "C" remains as an unsaved edit.
      // This must follow the cache update, or the old values would show briefly.
      setEdits((now) => differences(now, edits));
      // Not awaited, so the save doesn't wait for the refetches. The list of universities is
      // included only for a guild that belongs to one.
      void refreshQueries(guildKey(guild.id), ...guildLists, ...(guild.university_id ? [['universities']] : []));
    });
    // Runs only after a failure, when the differences are still unsaved.
    if (!isSaved) keep(changes);
  });

  // Resetting just empties the edits, and each field falls back to its stored value. The channel
  // options come from the guild rather than the form, since channels aren't edited here.
  return (
    <TabPage title="基本信息">
      <div className="-mx-4 min-h-0 overflow-y-auto px-4 pb-28">
        <div className="flex items-start gap-10">
          <div className="grid min-w-0 grow grid-cols-1 gap-5">
            <Field label="服务器名称" value={form.name} onChange={(name) => edit({ name })} />
            <ImageChoice label="服务器封面" hint="建议使用分辨率上传3:2" onPick={(bannerFile) => edit({ bannerFile })}>
              <Picture
                src={banner}
                fallback={DEFAULT_GUILD_COVER}
                alt="封面预览"
                className="h-20 w-30 rounded-m object-cover"
              />
            </ImageChoice>
            <ImageChoice
              label="服务器图标"
              hint="建议使用分辨率至少为512*512的图片"
              onPick={(iconFile) => edit({ iconFile })}
            >
              <Picture
                src={icon}
                fallback={DEFAULT_GUILD_AVATAR}
                alt="图标预览"
                className="size-18 rounded-l object-cover"
              />
            </ImageChoice>
            <LinkedGamePicker value={form.gameId} onChange={(gameId) => edit({ gameId })} currentGameName={gameName} />
            <Labelled label="接待频道">
              {(control) => (
                <>
                  <p className="-mt-1.5 mb-1.5 text-hint text-faint">
                    用户进入服务器时优先进入该频道；未设置时进入社区主页
                  </p>
                  <Select
                    {...control}
                    options={welcomeChannelOptions(guild)}
                    value={form.welcomeChannelId}
                    onChange={(welcomeChannelId) => edit({ welcomeChannelId })}
                    placeholder="未设置（进入社区主页）"
                    allowClear
                    searchable
                    searchPlaceholder="搜索频道"
                    emptyText="暂无可用的文字或公告频道"
                    maxHeight={240}
                  />
                </>
              )}
            </Labelled>
            <TextArea
              label="服务器简介"
              placeholder="还没有编写介绍"
              value={form.description}
              onChange={(description) => edit({ description })}
            />
          </div>
          <PreviewCard
            form={form}
            banner={banner}
            icon={icon}
            gameName={gameName}
            onlineCount={guild.online_count ?? 0}
          />
        </div>
        <AccessSettings form={form} edit={edit} sid={textOf(guild.sid)} isUniversity={Boolean(guild.university_id)} />
      </div>
      <UnsavedChangesBar
        visible={Object.keys(changes).length > 0}
        onSave={save}
        onReset={() => setEdits({})}
        className={BAR_PLACE}
      />
    </TabPage>
  );
}
