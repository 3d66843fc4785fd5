/*
 * Asks for a target group and hands its id to `onTransfer`. It sends no request and doesn't close
 * itself on confirming: the tab does both, and leaves the dialog open if the transfer fails.
 */
import { useState } from 'react';
import { Select } from '../../../kit/controls/select.tsx';
import { ConfirmDialog } from '../../../kit/layers/confirm-dialog.tsx';
import { resetOnOpen } from '../../../kit/layers/opening.tsx';
import type { ChannelGroup } from './channel-groups.ts';

interface TransferChannelDialogProps {
  open: boolean;
  onClose: () => void;
  groups: ChannelGroup[];
  /**
   * The id may also be `NO_CATEGORY`, when the top-level group is chosen.
   */
  onTransfer: (groupId: string) => unknown;
}

export const TransferChannelDialog = resetOnOpen(
  ({ open, onClose, groups, onTransfer }: TransferChannelDialogProps) => {
    // Empty until a group is chosen; confirming does nothing until then.
    const [target, setTarget] = useState('');
    const options = groups.map(({ id, name }) => ({ value: id, label: name }));
    return (
      <ConfirmDialog
        open={open}
        onClose={onClose}
        onConfirm={() => target && onTransfer(target)}
        title="转移频道"
        subtitle="将频道转移到指定分组"
        confirmText="转移"
        confirmVariant="primary"
        content={
          <Select label="目标分组" placeholder="选择分组" options={options} value={target} onChange={setTarget} />
        }
      />
    );
  },
);
