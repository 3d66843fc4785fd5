/*
 * Holds the choices and limits of the feedback form and does its reading and sending. Picked files
 * become FeedbackImage entries whose data URL serves as the preview; on sending, the files
 * themselves are uploaded and the report carries only the resulting object keys.
 */
import { answerOf } from '../../service/client.ts';
import { postApiFeedback } from '../../service/operations/platform/feedback.ts';
import { dataUrlOf } from '../../service/pictures/data-url.ts';
import { uploadStorageFile } from '../../service/pictures/upload.ts';

export const FEEDBACK_ISSUE_TYPES = [
  { value: 'bug', label: '功能异常' },
  { value: 'suggest', label: '功能建议' },
  { value: 'account', label: '账号问题' },
  { value: 'payment', label: '支付问题' },
  { value: 'other', label: '其他问题' },
];

export const MAX_IMAGES = 3;
export const MAX_DESCRIPTION_LENGTH = 500;

export interface FeedbackImage {
  id: number;
  file: File;
  /** A data URL. */
  preview: string;
}

/**
 * Counts up across all reads, so the same file picked twice gets two ids and either copy can be
 * removed alone.
 */
let lastId = 0;

const readImage = async (file: File): Promise<FeedbackImage> => ({
  id: ++lastId,
  file,
  preview: await dataUrlOf(file),
});

/** Reads the first `room` pictures among the files. Rejects if any of them can't be read. */
export const readImages = (files: readonly File[], room: number): Promise<FeedbackImage[]> =>
  Promise.all(
    files
      .filter(({ type }) => type.startsWith('image/'))
      .slice(0, room)
      .map(readImage),
  );

export async function sendFeedback(
  issueType: string,
  description: string,
  images: readonly FeedbackImage[],
): Promise<void> {
  // The report is posted only after every upload has succeeded; one rejection rejects the whole
  // call. The keys keep the order of the pictures, whichever upload finishes first.
  const uploads = await Promise.all(images.map(({ file }) => uploadStorageFile(file, 'feedback')));
  const body = {
    issue_type: issueType,
    description: description.trim(),
    images: uploads.map(({ objectKey }) => objectKey),
  };
  await answerOf(postApiFeedback({ body }));
}
