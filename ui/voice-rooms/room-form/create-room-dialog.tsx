/*
 * Collects the details of a new room and publishes it. `useNewRoom` holds the entries and derives
 * the name, limit and guild from them, while this component draws the result and sends edits back
 * through `change`. Publishing checks the entries, creates the room, refreshes the room list and
 * resets the form; only then does it look at the dialog's present state to decide about closing
 * and entering. The password is asked for in a second dialog and ends up in the same form.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Labelled, RequiredLabel } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { Switch } from '../../kit/controls/switch.tsx';
import { LockIcon, PlusCircleIcon, UnlockIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { getErrorMessage } from '../../service/client.ts';
import { RoomPasswordDialog } from '../../service/room/room-password-dialog.tsx';
import { createRoom, refreshRooms } from '../../service/room/team-room.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useLateFailure } from '../../service/window/use-late-failure.ts';
import { RoomTextFields } from './room-fields.tsx';
import { playerChoices } from './room-games.ts';
import { TagField, useGameTags } from './tag-chips.tsx';
import { type NewRoomOptions, useNewRoom } from './use-new-room.ts';

/**
 * `onSuccess` serves to enter the new room, so it is skipped when the dialog or its page was left
 * before the answer came, even though the room exists.
 */
export interface CreateRoomDialogProps extends NewRoomOptions {
  onClose: () => void;
  onSuccess?: (roomId: string, roomName: string | undefined, guildId: string | undefined) => unknown;
}

export function CreateRoomDialog({ onClose, onSuccess, ...options }: CreateRoomDialogProps) {
  const { open, lockGameSelection } = options;
  const isOpen = useIsOpen(open);
  const reportIfClosed = useLateFailure(open);
  const form = useNewRoom(options);
  // The running `publish` keeps the `form` of the render it was clicked in. This getter reads the
  // opening of the latest render instead, which makes the two comparable after the request.
  const openingNow = useStable(() => form.opening);
  const { game, guildId, name, description, password, change } = form;
  const { tags } = useGameTags(form.gameId, open);
  const [askingPassword, setAskingPassword] = useState(false);

  // Each check returns before the request and shows one message. The game is checked before the
  // guild because, unless the game is locked, the guild is looked up from the game first.
  const [publish, publishing] = useBusy(async () => {
    if (!game) return change({ error: '请选择游戏' });
    if (!guildId) return change({ error: '当前游戏暂无开黑社区，无法创建房间' });
    if (!name.trim()) return change({ error: '请输入房间名称' });
    change({ error: '' });
    // A blank description is replaced by the default text, while any other is sent as typed.
    // `is_private` is derived from the password, so the two fields can't contradict each other.
    const body = {
      room_name: name.trim(),
      description: description.trim() ? description : '来zovo，开局快乐组队！',
      game: game.name,
      game_id: game.id,
      guild_id: guildId,
      max_players: form.limit,
      tags: [...form.tags],
      is_private: password !== '',
      password,
    };
    // `finish` runs before the openings are compared, because it decides for itself whether to
    // keep the entries: a name or description typed during the request survives. The comparison
    // then only concerns closing and entering.
    try {
      const room = await createRoom(body);
      void refreshRooms();
      form.finish();
      toast('success', '创建房间成功');
      const opening = openingNow();
      // Closed and opened again meanwhile, the dialog is there for another room.
      if (opening.open && opening !== form.opening) return;
      // Entering turns the microphone on, so skip it if the dialog or its page was left; the room is still in the list.
      const enters = isOpen();
      // `enters` has to be read before this call, since the dialog counts as closed afterwards.
      onClose();
      // A room that comes back without an id can't be entered, but the dialog still closes. The
      // name is passed as it stood when publishing began, not trimmed.
      if (enters && room?.id) onSuccess?.(room.id, name, guildId);
    } catch (failure) {
      // A failed request never reaches `finish`, so the entries stay and the user can publish
      // again. The message is stored in the form and also handed to `reportIfClosed`, as the
      // form's error line can't be seen once the dialog is gone.
      const error = getErrorMessage(failure, '创建房间失败');
      change({ error });
      reportIfClosed(error);
    }
  });

  // Used both as the visible text and as the switch's label, so they change together.
  const lockText = password ? '已加密' : '加密房间';
  return (
    <>
      <Dialog
        open={open}
        onClose={onClose}
        icon={<PlusCircleIcon />}
        title="创建房间"
        width={720}
        className="max-h-[calc(100vh-96px)]"
        backdropClassName="bg-black/78 backdrop-blur-[2px]"
        footer={
          <>
            <Button onClick={form.reset}>重置</Button>
            <Button look="primary" busy={publishing} onClick={() => publish()}>
              {publishing ? '发布中...' : '发布房间'}
            </Button>
          </>
        }
      >
        <div className="grid grid-cols-1 gap-4 pt-2">
          <div className="grid grid-cols-[minmax(0,1fr)_204px] items-start gap-5">
            <div className="grid grid-cols-1 gap-4">
              <RoomTextFields
                name={name}
                description={description}
                onNameChange={(typedName) => change({ typedName })}
                onDescriptionChange={(text) => change({ description: text })}
              />
            </div>
            <div className="grid grid-cols-1 gap-4">
              <Labelled label={<RequiredLabel>{lockGameSelection ? '当前游戏' : '选择游戏'}</RequiredLabel>}>
                {(control) =>
                  lockGameSelection ? (
                    <output id={control.id} className="block truncate rounded-s bg-page px-3 leading-10 text-muted">
                      {game?.name ?? '正在加载社区游戏...'}
                    </output>
                  ) : (
                    <Select
                      {...control}
                      options={form.games.map(({ id, name: label }) => ({ value: String(id), label }))}
                      value={String(form.gameId ?? '')}
                      onChange={(id) => form.chooseGame(Number(id))}
                      placeholder="请选择游戏"
                      emptyText="暂无游戏"
                      maxHeight={152}
                    />
                  )
                }
              </Labelled>
              <Labelled label="最大人数" aside={`${form.upper}人`}>
                {(control) => (
                  <Select
                    {...control}
                    options={playerChoices(form.lower, form.upper)}
                    value={String(form.limit)}
                    onChange={(limit) => change({ chosenLimit: Number(limit) })}
                  />
                )}
              </Labelled>
              <div className="flex h-11.5 items-center gap-2 rounded-s bg-page px-3 text-muted [&>svg]:size-4">
                {password ? <LockIcon className="text-accent" /> : <UnlockIcon />}
                <span className="grow">{lockText}</span>
                <Switch
                  label={lockText}
                  checked={password !== ''}
                  onChange={(lock) => (lock ? setAskingPassword(true) : change({ password: '' }))}
                />
              </div>
            </div>
          </div>
          <TagField label="选择标签" tags={tags} selected={form.tags} onToggle={form.toggleTag} />
          <MessageLine>{form.error}</MessageLine>
        </div>
      </Dialog>
      <RoomPasswordDialog
        open={open && askingPassword}
        onClose={() => setAskingPassword(false)}
        onConfirm={(digits) => {
          // Storing the digits is what turns the lock switch on, as `checked` follows the
          // password. Cancelling leaves the password empty and the switch off.
          change({ password: digits });
          setAskingPassword(false);
        }}
      />
    </>
  );
}
