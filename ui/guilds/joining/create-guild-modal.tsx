/*
 * Renders the dialog that creates a guild and runs its submission. Pressing the button uploads the
 * chosen icon, if there is one, then posts the guild with the object key that the upload returned.
 * After success it marks the guild list as outdated, closes the dialog and hands the new id to
 * onCreated; a failure ends in a toast and leaves the form open. createGuild gives createOnce both
 * the request and a lookup that recognises the new guild by comparing the list before and after.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Labelled, RequiredLabel } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { PlusIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { useObjectUrl } from '../../kit/hooks/use-object-url.ts';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { READ_WITHIN_MS } from '../../service/fetch-in-time.ts';
import { myGuildsQuery } from '../../service/first-screen.ts';
import { type NewGuild, postApiGuilds } from '../../service/operations/guilds.ts';
import { pickImage } from '../../service/pictures/pick-image.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';
import { queryClient, readLatest } from '../../service/query-client.ts';
import { createOnce } from '../../service/send-once.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useGameOptions } from '../use-game-options.ts';

/**
 * The limit is inclusive: a file of exactly 5,242,880 bytes passes, one byte more is refused.
 */
const ICON_BYTES = 5 * 1024 * 1024;
const NO_ID = '创建服务器失败：缺少服务器ID';

function createGuild(body: NewGuild): Promise<string> {
  // Read before the request goes out, because find needs the earlier ids to tell the new guild
  // from an older one of the same name. With guild 1 called 'A' before, and guilds 1 and 2 both
  // called 'A' afterwards, find returns 2.
  const before = queryClient.getQueryData(myGuildsQuery.queryKey);
  const find = async () => {
    // Without a cached list there is nothing to compare with, so find skips the read and yields
    // undefined.
    const now = before && (await readLatest(myGuildsQuery, READ_WITHIN_MS));
    return now?.find(({ id, name }) => name === body.name && !before?.some((guild) => guild.id === id))?.id;
  };
  return createOnce(() => answerOf(postApiGuilds({ body }), NO_ID), find);
}

interface CreateGuildModalProps {
  open: boolean;
  onClose: () => void;
  onBack: () => void;
  onCreated: (guildId: string) => void;
}

export function CreateGuildModal({ open, onClose, onBack, onCreated }: CreateGuildModalProps) {
  const [name, setName] = useState('');
  const [gameId, setGameId] = useState('');
  const [icon, setIcon] = useState<File>();
  const preview = useObjectUrl(icon);
  const { data: games = [], isPending } = useGameOptions(open);

  const [chooseIcon, choosing] = useBusy(async () => {
    const file = await pickImage();
    // Picking nothing keeps the icon chosen earlier.
    if (!file) return;
    if (file.size > ICON_BYTES) return toast('error', '服务器图标不能超过 5MB');
    setIcon(file);
  });

  const [create, creating] = useBusy(async () => {
    // A name of blanks only is refused. The body below carries the trimmed name, which is also
    // what find compares with.
    if (!name.trim()) return toast('error', '请输入服务器名称');
    let id: string | undefined;
    try {
      // The upload has to come first, since the guild's body needs its object key. If it fails,
      // the catch below ends the attempt before a guild is requested.
      const avatar = icon && (await uploadStorageFile(icon, 'guild')).objectKey;
      // The select works with strings, so '12' becomes 12, and no choice leaves the field
      // undefined.
      const game_id = gameId ? Number(gameId) : undefined;
      const body = { name: name.trim(), type: 'public', description: '', game_id, avatar } as const;
      id = await createGuild(body);
      // Thrown inside the try, so a missing id ends in the same toast as a failed request, and
      // onCreated gets nothing but a non-empty string.
      if (!id || typeof id !== 'string') throw new Error(NO_ID);
    } catch (error) {
      return toast('error', error instanceof Error ? getErrorMessage(error, '创建失败') : '创建失败');
    }
    toast('success', '服务器创建成功');
    // Not awaited: the dialog closes without waiting for the list to be read again.
    void queryClient.invalidateQueries(myGuildsQuery);
    onClose();
    onCreated(id);
  });

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="创建你的服务器"
      subtitle="创建感兴趣的主题服务器，你可以免费与好友进行语音/文字聊天"
      footer={
        <>
          <Button onClick={onBack}>返回</Button>
          <Button look="primary" busy={creating} disabled={choosing} onClick={create}>
            {creating ? '创建中...' : '创建'}
          </Button>
        </>
      }
    >
      <div className="grid gap-4">
        <div className="flex items-center gap-4">
          <button
            type="button"
            aria-label="上传服务器图标"
            onClick={chooseIcon}
            className="relative grid size-20 shrink-0 place-items-center rounded-l text-faint transition hover:text-text"
          >
            {preview ? (
              <Picture src={preview} alt="服务器图标预览" className="size-full rounded-l object-cover" />
            ) : (
              <span className="grid size-full place-items-center rounded-l border border-current border-dashed">
                <PlusIcon className="size-6" />
              </span>
            )}
            <span className="absolute -right-1.5 -bottom-1.5 grid size-7 place-items-center rounded-full bg-hover ring-3 ring-raised">
              <Picture src="/images/home/iconCamera.svg" className="size-4" />
            </span>
          </button>
          <div className="text-note text-muted">
            <p>服务器图标最小为 128×128</p>
            <p>建议使用 512×512（请勿超过 5MB）</p>
          </div>
        </div>
        <Field
          label={<RequiredLabel>服务器名称</RequiredLabel>}
          aria-required
          placeholder="请输入服务器名称"
          autoFocus
          value={name}
          onChange={setName}
        />
        <Labelled label="关联游戏">
          {(control) => (
            <Select
              {...control}
              options={games}
              value={gameId}
              onChange={setGameId}
              allowClear
              searchable
              searchPlaceholder="搜索游戏"
              placeholder={isPending ? '正在加载游戏...' : '请选择关联游戏'}
              emptyText={isPending ? '正在加载游戏...' : '暂无可用游戏'}
            />
          )}
        </Labelled>
      </div>
    </Dialog>
  );
}
