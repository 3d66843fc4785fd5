import { useState } from 'react';
import { useSettled } from '../../../kit/controls/behaviour/settled.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/text-area.tsx';
import { type BountyAction, REASON_LENGTH } from '../bounty-actions.ts';
import { BountyActionButton } from './bounty-action-button.tsx';

interface ArbitrationFormProps {
  /** The typed reason is kept while the form is closed. */
  open: boolean;
  placeholder: string;
  pending: BountyAction | '';
  /** The reason is cleared when this returns true. */
  onSubmit: (reason: string) => unknown;
  onCancel?: () => void;
}

const reveal = (form: HTMLElement | null) => void form?.scrollIntoView({ block: 'nearest' });

export function ArbitrationForm({ open, placeholder, pending, onSubmit, onCancel }: ArbitrationFormProps) {
  const [reason, setReason] = useState('');
  const settled = useSettled(pending !== '');
  if (!open) return null;
  const submit = async () => {
    if ((await onSubmit(reason.trim())) === true) setReason('');
  };
  return (
    <div ref={reveal} className="grid scroll-mb-32 grid-cols-1 gap-3 rounded-m bg-raised p-4">
      <TextArea
        autoFocus
        label="仲裁原因"
        aside={`${reason.length}/${REASON_LENGTH.most}`}
        placeholder={placeholder}
        maxLength={REASON_LENGTH.most}
        disabled={pending !== ''}
        value={reason}
        onChange={setReason}
      />
      <div className="flex justify-end gap-2.5">
        {onCancel && (
          <Button disabled={pending !== ''} onClick={onCancel}>
            取消
          </Button>
        )}
        <BountyActionButton
          action="arbitrate"
          look="danger"
          pending={pending}
          settled={settled}
          disabled={reason.trim().length < REASON_LENGTH.least}
          onRun={submit}
          className="w-32"
        />
      </div>
    </div>
  );
}
