/*
 * Lets the user choose one reason, describe it if that reason requires it, and send the report to
 * the service. Reason, text and error form one state object, which is reset only when the dialog
 * finishes or is dismissed, so a refused report can be sent again unchanged. `send` sets
 * `sending`, and until the answer arrives the dialog can't be dismissed or the report sent twice.
 * `onSubmit` runs after success, just before the dialog closes.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { postApiReports, type ReportTarget } from '../../service/operations/platform/reports.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { toast } from '../../service/window/toast-store.ts';
import { useLateFailure } from '../../service/window/use-late-failure.ts';
import { isOtherReason, reportReasons } from './report-reasons.ts';

/**
 * Applies to the text as typed, including outer spaces that are trimmed before sending.
 */
const LONGEST = 500;

export interface ReportReasonModalProps {
  open: boolean;
  onClose: () => void;
  /** The reported user or message. Without it nothing is sent. */
  target?: { type: ReportTarget['target_type']; id: string } | null;
  /** Where the report is made: `{ source: 'members_panel', guild_id, target_name }` */
  context: { source: string; [field: string]: unknown };
  /** `detail` is set for the reason that requires a description. */
  onSubmit?: (reason: string, detail?: string) => void;
}

const EMPTY = { reason: undefined as string | undefined, text: '', error: '' };

/** The dialog for reporting a user or a message. */
export function ReportReasonModal({ open, onClose, target, context, onSubmit }: ReportReasonModalProps) {
  const { section } = useClientOperationsConfig();
  const [{ reason, text, error }, setReport] = useState(EMPTY);
  const [sending, setSending] = useState(false);
  const reportIfClosed = useLateFailure(open);
  // Merges into the latest state, so a change made after the request doesn't bring back values
  // from an older render.
  const change = (changed: Partial<typeof EMPTY>) => setReport((report) => ({ ...report, ...changed }));
  const detail = text.trim();
  const inWords = isOtherReason(reason);

  // The reset is needed because the component can stay mounted while closed and would otherwise
  // reopen with the last report.
  const finish = () => {
    setReport(EMPTY);
    onClose();
  };
  const close = () => {
    // Ignored during sending, since finishing would discard the text before the service has
    // accepted it.
    if (!sending) finish();
  };
  const send = async () => {
    if (!reason || sending) return;
    setSending(true);
    change({ error: '' });
    try {
      // Without a target the request and the toast are skipped, but `onSubmit` and `finish` still
      // run.
      if (target) {
        // Any text that isn't blank is sent, even if it was typed for '其他原因' and '垃圾广告' was chosen
        // afterwards. `onSubmit` gets it only for a reason that requires it.
        const body = { target_type: target.type, target_id: target.id, reason, context, ...(detail && { detail }) };
        // `answerOf` throws if the service refuses, so the success toast can't appear for a
        // refused report.
        await answerOf(postApiReports({ body }));
        toast('success', '举报已提交');
      }
    } catch (failure) {
      // This `text` is the failure message and hides the description of the same name.
      const text = getErrorMessage(failure, '举报提交失败，请稍后重试');
      change({ error: text });
      // Returning here skips `onSubmit` and `finish`, which keeps the reason and the text; the
      // `finally` block still ends the sending state.
      return reportIfClosed(text);
    } finally {
      setSending(false);
    }
    onSubmit?.(reason, inWords ? detail : undefined);
    finish();
  };

  return (
    <Dialog
      open={open}
      onClose={close}
      title="请选择举报原因"
      footer={
        <>
          <Button onClick={close} disabled={sending}>
            取消
          </Button>
          <Button look="danger" onClick={send} disabled={!reason || (inWords && !detail)} busy={sending}>
            {sending ? '提交中' : '举报'}
          </Button>
        </>
      }
    >
      <div className="grid gap-1">
        {reportReasons(section('report_reasons').items).map((label) => (
          <Checkbox
            key={label}
            checked={label === reason}
            onChange={(chosen) => change({ reason: chosen ? label : undefined })}
            className="h-9"
          >
            <span className="text-body text-text">{label}</span>
          </Checkbox>
        ))}
      </div>
      {inWords && (
        <TextArea
          aria-label="其他原因"
          placeholder="请写出其他原因"
          autoFocus
          maxLength={LONGEST}
          value={text}
          onChange={(next) => change({ text: next })}
          aside={`${text.length}/${LONGEST}`}
          className="mt-2"
        />
      )}
      {error && (
        <p role="alert" className="mt-2 text-note text-danger-text">
          {error}
        </p>
      )}
    </Dialog>
  );
}
