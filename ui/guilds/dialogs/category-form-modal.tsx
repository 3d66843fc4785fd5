/*
 * Creates a guild's category or edits an existing one in the same dialog. Whether the category has
 * an id decides both the wording and the request. The form keeps its own copy of the two texts,
 * trims them on saving and tells the caller through onSuccess. After a failure the dialog stays
 * open with what was typed.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen, useIsOpen } from '../../kit/layers/opening.tsx';
import { getErrorMessage } from '../../service/client.ts';
import { toast } from '../../service/window/toast-store.ts';
import { DescriptionField, NameField } from './channel-fields.tsx';
import { createCategory, updateCategory } from './structure-requests.ts';

interface CategoryFormModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  /** The category to edit; omit it to create a new one. */
  category?: { id: string; name: string; description?: string };
  onSuccess: () => void;
}

const TEXTS = {
  create: {
    title: '创建新分组',
    submit: '创建分组',
    busy: '创建中...',
    done: '创建分组成功',
    failed: '创建分组失败，请稍后重试',
  },
  edit: {
    title: '编辑分组',
    submit: '保存分组',
    busy: '保存中...',
    done: '编辑分组成功',
    failed: '编辑分组失败，请稍后重试',
  },
};

export const CategoryFormModal = resetOnOpen(
  ({ open, onClose, guildId, category, onSuccess }: CategoryFormModalProps) => {
    // The category is read as an initial value. If it changes while the dialog is mounted, the
    // typed text stays as it is.
    const [name, setName] = useState(category?.name ?? '');
    const [description, setDescription] = useState(category?.description ?? '');
    const isOpen = useIsOpen(open);
    // Tests the id just as the save does, so wording and request agree. A category with an empty
    // id counts as a new one.
    const texts = category?.id ? TEXTS.edit : TEXTS.create;

    // Each early return ends in an error toast and skips onSuccess and onClose, so the user can
    // try again.
    const [save, saving] = useBusy(async () => {
      if (!guildId) return toast('error', '缺少服务器ID，无法保存分组');
      const body = { name: name.trim(), description: description.trim() };
      try {
        if (category?.id) await updateCategory(guildId, category, body);
        else await createCategory(guildId, body);
      } catch (error) {
        return toast('error', getErrorMessage(error, texts.failed));
      }
      toast('success', texts.done);
      // The category is saved by now, so the caller is told even if the dialog was closed during
      // the request.
      onSuccess();
      // Asks for the current state, because the open of this closure dates from before the
      // request.
      if (isOpen()) onClose();
    });

    return (
      <FormDialog
        open={open}
        onClose={onClose}
        title={texts.title}
        submitText={saving ? texts.busy : texts.submit}
        canSubmit={name.trim() !== ''}
        busy={saving}
        onSubmit={save}
      >
        <NameField label="分组名称" placeholder="请输入分组名称" value={name} onChange={setName} />
        <DescriptionField
          label="分组说明"
          placeholder="请输入分组说明"
          maxLength={500}
          value={description}
          onChange={setDescription}
        />
      </FormDialog>
    );
  },
);
