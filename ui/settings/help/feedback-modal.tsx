/*
 * Collects a feedback report in a dialog and sends it: an issue type, a description and a few
 * pictures. The entries live in local state here, while ./feedback.ts reads the picked pictures,
 * uploads them and posts the report. Two busy flags keep the steps apart: submitting is blocked
 * while pictures are being read, and the text, the pictures and closing are locked while a report
 * is being sent. A successful submission closes the dialog itself; after a failed one it stays
 * open with its entries.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { CloseIcon, PlusIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import { pickFiles } from '../../service/pictures/pick-image.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import {
  FEEDBACK_ISSUE_TYPES,
  type FeedbackImage,
  MAX_DESCRIPTION_LENGTH,
  MAX_IMAGES,
  readImages,
  sendFeedback,
} from './feedback.ts';

export const FeedbackModal = resetOnOpen(function FeedbackModal({
  open,
  onClose,
}: {
  open: boolean;
  onClose: () => void;
}) {
  const [issueType, setIssueType] = useState('');
  const [description, setDescription] = useState('');
  const [images, setImages] = useState<FeedbackImage[]>([]);

  const [addImages, adding] = useBusy(() =>
    withToast({ failed: '读取图片失败' }, async () => {
      // The room is counted from the list as it was when the button was clicked: with one picture
      // held, 3 - 1 leaves room to read two more.
      const added = await readImages(await pickFiles('image/*'), MAX_IMAGES - images.length);
      // Reading takes time and a picture may be removed meanwhile, so the new ones are appended to
      // the current list, not to the one captured above. The slice keeps the limit whatever that
      // list holds by then.
      setImages((now) => [...now, ...added].slice(0, MAX_IMAGES));
    }),
  );
  const [submit, submitting] = useBusy(() =>
    withToast({ failed: '提交反馈失败' }, async () => {
      // A rejection here skips both lines below, so neither the success message nor the closing
      // happens unless the report was accepted.
      await sendFeedback(issueType, description, images);
      toast('success', '反馈已提交');
      onClose();
    }),
  );

  // The guard on closing applies to the user's requests only, as submit calls the onClose prop
  // directly. A description of nothing but spaces doesn't enable submitting, yet the counter
  // includes them: it shows the raw length in UTF-16 units, so one emoji may count as two.
  return (
    <FormDialog
      open={open}
      onClose={() => submitting || onClose()}
      closeOnEscape={false}
      fadeMs={200}
      title="反馈与建议"
      onSubmit={submit}
      submitText={submitting ? '提交中...' : '提交'}
      canSubmit={issueType !== '' && description.trim() !== '' && !adding}
      busy={submitting}
      cancelDisabled={submitting}
    >
      <Labelled label="问题类型">
        {(control) => <Select {...control} options={FEEDBACK_ISSUE_TYPES} value={issueType} onChange={setIssueType} />}
      </Labelled>
      <div className="relative">
        <TextArea
          label="描述内容"
          placeholder="请将问题的描述写这里"
          rows={6}
          maxLength={MAX_DESCRIPTION_LENGTH}
          readOnly={submitting}
          value={description}
          onChange={setDescription}
          className="[&_textarea]:scroll-pb-7 [&_textarea]:pb-7"
        />
        <span className="pointer-events-none absolute right-2.5 bottom-1.5 rounded-s bg-window px-1 text-hint text-faint tabular-nums">
          {description.length}/{MAX_DESCRIPTION_LENGTH}
        </span>
      </div>
      <fieldset disabled={submitting}>
        <legend className="mb-1.5 text-note text-muted">上传图片</legend>
        <div className="flex gap-3 *:size-[113px] *:rounded-m">
          {images.map(({ id, file, preview }) => (
            <div key={id} className="relative overflow-hidden bg-window">
              <Picture src={preview} alt={file.name} className="size-full object-cover" />
              <IconButton
                label="移除图片"
                size="s"
                round
                tip={false}
                ignoreDoubleClick
                onClick={() => setImages(images.filter((image) => image.id !== id))}
                className="absolute top-1 right-1 bg-black/70 text-white"
              >
                <CloseIcon />
              </IconButton>
            </div>
          ))}
          {images.length < MAX_IMAGES && (
            <button
              type="button"
              onClick={addImages}
              className="flex flex-col items-center justify-center gap-1.5 border border-faint/50 border-dashed text-note text-muted transition-colors enabled:hover:border-accent enabled:hover:text-text disabled:opacity-45"
            >
              <PlusIcon />
              上传图片
            </button>
          )}
        </div>
      </fieldset>
    </FormDialog>
  );
});
