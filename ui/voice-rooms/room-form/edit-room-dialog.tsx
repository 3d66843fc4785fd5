/*
 * Edits the name, description, player limit and tags of an existing room. The form is a copy of
 * the props that is replaced when their content changes, so a refetch with equal values keeps what
 * was typed. Saving sends the trimmed copy, reports the same values through `onSaved`, and closes
 * the dialog if it is still open.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { EditIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen, useIsOpen } from '../../kit/layers/opening.tsx';
import { toggled } from '../../kit/toggled.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { patchApiRoomsById } from '../../service/operations/rooms.ts';
import type { TeamRoom } from '../../service/room/team-room.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useLateFailure } from '../../service/window/use-late-failure.ts';
import { RoomTextFields } from './room-fields.tsx';
import { MAX_PLAYERS, MIN_PLAYERS, playerChoices } from './room-games.ts';
import { TagField, useGameTags } from './tag-chips.tsx';

/**
 * Serves as the shape of both the request body and the argument of `onSaved`, so the caller can
 * apply a save without fetching the room again.
 */
export type RoomEdits = Required<Pick<TeamRoom, 'room_name' | 'description' | 'max_players' | 'tags'>>;

export interface EditRoomDialogProps {
  open: boolean;
  roomId: string;
  roomName: string;
  description: string;
  maxPlayers: number;
  currentPlayers: number;
  tags: readonly string[];
  gameId?: number;
  onClose: () => void;
  /** Also called for a save that ends after the dialog was closed. */
  onSaved: (edits: RoomEdits) => void;
}

export const EditRoomDialog = resetOnOpen((dialog: EditRoomDialogProps) => {
  const { open, roomId, roomName, description, maxPlayers, currentPlayers, tags, onClose, onSaved } = dialog;
  const isOpen = useIsOpen(open);
  const reportIfClosed = useLateFailure(open);
  // The tag field below adds the room's own tags to these, so a tag that the game doesn't list can
  // still be switched off. `TagChips` drops the duplicates.
  const gameTags = useGameTags(dialog.gameId, open).tags;

  // Compared by content: the record is refetched whenever a member joins or leaves, which must not reset the form.
  const source = JSON.stringify([roomName, description, maxPlayers, tags]);
  const selected: ReadonlySet<string> = new Set(tags);
  const fresh = { source, name: roomName, description, limit: maxPlayers, selected, error: '' };
  // `source` is stored with the entries to remember which props they were copied from.
  const [form, setForm] = useState(fresh);
  // Setting state during render makes React render again at once with the fresh form. The sources
  // are then equal, which ends the repetition; without the condition it would never stop.
  if (form.source !== source) setForm(fresh);
  const change = (changed: Partial<typeof form>) => setForm((now) => ({ ...now, ...changed }));
  // The limit can't go below the number of members already in the room.
  const lowest = Math.max(MIN_PLAYERS, currentPlayers);
  // Raised here and not in the form, so the chosen value isn't lost: a limit of 5 with 7 members
  // shows and saves 7, and becomes 5 again when enough of them leave.
  const limit = Math.max(lowest, form.limit);

  const [save, saving] = useBusy(async () => {
    // The trimmed name decides both the message and whether to go on, so a name of spaces counts
    // as missing. A valid name clears the previous error in the same step.
    const room_name = form.name.trim();
    change({ error: room_name ? '' : '请输入房间名称' });
    if (!room_name) return;
    // An empty description is allowed and sent as it is, and `limit` is the raised value, not
    // `form.limit`.
    const body = { room_name, description: form.description.trim(), max_players: limit, tags: [...form.selected] };
    try {
      await answerOf(patchApiRoomsById({ path: { id: roomId }, body }));
      toast('success', '房间信息已更新');
      onSaved(body);
      if (isOpen()) onClose();
    } catch (failure) {
      // The form keeps its entries after a failure, so the save can be repeated.
      const error = getErrorMessage(failure, '保存房间信息失败');
      change({ error });
      reportIfClosed(error);
    }
  });

  return (
    <FormDialog
      open={open}
      onClose={onClose}
      icon={<EditIcon />}
      title="编辑房间"
      width={560}
      className="max-w-[calc(100vw-64px)]"
      submitText={saving ? '保存中...' : '保存修改'}
      busy={saving}
      onSubmit={save}
    >
      <RoomTextFields
        name={form.name}
        description={form.description}
        onNameChange={(name) => change({ name })}
        onDescriptionChange={(text) => change({ description: text })}
      />
      <Labelled label="最大人数" aside={`当前 ${currentPlayers} 人`}>
        {(control) => (
          <Select
            {...control}
            options={playerChoices(lowest, MAX_PLAYERS)}
            placeholder={`${limit}人`}
            value={String(limit)}
            onChange={(chosen) => change({ limit: Number(chosen) })}
          />
        )}
      </Labelled>
      <TagField
        label="房间标签"
        tags={[...gameTags, ...tags]}
        selected={form.selected}
        onToggle={(tag) => change({ selected: toggled(form.selected, tag) })}
      />
      <MessageLine>{form.error}</MessageLine>
    </FormDialog>
  );
});
