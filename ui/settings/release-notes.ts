/*
 * Defines the React Query entry for the release notes, which stay fresh for 300,000 ms, or five
 * minutes, and formats their dates.
 */
import { longDate } from '../kit/display/time-text.ts';
import { recordsOf } from '../kit/record.ts';
import { answerOf } from '../service/client.ts';
import { getApiReleaseNotes, type ReleaseNote } from '../service/operations/platform/release-notes.ts';

const listReleaseNotes = async (): Promise<ReleaseNote[]> => recordsOf(await answerOf(getApiReleaseNotes()));

export const releaseNotesQuery = {
  queryKey: ['release-notes'],
  queryFn: listReleaseNotes,
  staleTime: 300_000,
  meta: { silent: true },
};

/** "2025年3月5日" in local time; empty for an invalid date. */
export function formatReleaseDate(text = ''): string {
  // Unreadable text such as "soon" doesn't throw here but gives a date whose time is NaN.
  const date = new Date(text);
  return Number.isNaN(date.getTime()) ? '' : longDate(date);
}
