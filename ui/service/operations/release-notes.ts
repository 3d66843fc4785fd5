/*
 * Declares the GET operation for `/api/release-notes` without naming an answer type.
 */
import { get } from '../operation.ts';

export const getApiReleaseNotes = get()('/api/release-notes', { open: true });
