/*
 * Declares the POST operation for `/api/reports`, with answer and body both `unknown`.
 */
import { post } from '../operation.ts';

export const postApiReports = post<unknown, unknown>()('/api/reports');
