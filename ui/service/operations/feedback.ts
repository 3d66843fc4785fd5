import { post } from '../operation.ts';

export const postApiFeedback = post<unknown, unknown>()('/api/feedback');
