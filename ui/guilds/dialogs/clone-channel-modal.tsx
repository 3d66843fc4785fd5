/*
 * Asks for the name of a channel's copy and hands it to the caller together with the source's id.
 * The dialog sends nothing itself: the caller makes the request, reports its progress through
 * isSubmitting and closes the dialog. Without a channel it stays shut, whatever open says.
 */
import { useState } from 'react';
import { Field } from '../../kit/controls/field.tsx';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import type { SidebarChannel } from '../channel-tree.ts';
import { NameField } from './channel-fields.tsx';

interface ChannelCloneRequest {
  /** The id of the channel to clone. */
  channelId: string;
  name: string;
}

interface CloneChannelModalProps {
  open: boolean;
  onClose: () => void;
  channel?: SidebarChannel;
  isSubmitting?: boolean;
  /** The caller closes the dialog. */
  onConfirm: (request: ChannelCloneRequest) => void;
}

export const CloneChannelModal = resetOnOpen(
  ({ open, onClose, channel, isSubmitting = false, onConfirm }: CloneChannelModalProps) => {
    // Suggests a name from the source: '闲聊' gives '闲聊 副本'. A blank name or a missing channel gives
    // '未命名频道 副本'. It is an initial value, so later changes to the channel don't overwrite what was
    // typed.
    const [name, setName] = useState(`${channel?.name.trim() || '未命名频道'} 副本`);
    return (
      <FormDialog
        open={open && channel !== undefined}
        onClose={onClose}
        title="克隆频道"
        submitText={isSubmitting ? '克隆中...' : '确认克隆'}
        canSubmit={name.trim() !== ''}
        busy={isSubmitting}
        onSubmit={() => channel && onConfirm({ channelId: channel.id, name: name.trim() })}
      >
        <p className="text-note text-muted">
          将创建一个新频道，并复制源频道的分类、类型、主题、最大人数、密码和权限覆盖。你可以在下方修改新频道名称。
        </p>
        <Field label="源频道" readOnly disabled value={channel?.name ?? ''} onChange={() => {}} />
        <NameField label="新频道名称" placeholder="请输入新频道名称" value={name} onChange={setName} />
      </FormDialog>
    );
  },
);
