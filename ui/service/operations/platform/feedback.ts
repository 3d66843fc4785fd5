/*
 * Declares the POST operation that sends feedback as an issue type, a description and a list of
 * image strings.
 */
import { post } from '../../operation.ts';

export const postApiFeedback = post<unknown, { issue_type: string; description: string; images: string[] }>()(
  '/api/feedback',
);
