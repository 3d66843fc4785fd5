/*
 * Declares the GET operation for release notes; the answer may be null, and a note is only sure to
 * have an id.
 */
import { get } from '../../operation.ts';

export interface ReleaseNote {
  id: number | string;
  release_date?: string;
  version?: string;
  content?: string;
}

export const getApiReleaseNotes = get<ReleaseNote[] | null>()('/api/release-notes', { open: true });
