/*
 * Declares the POST operation for `/api/public/feishu-alert`, naming neither an answer nor a body
 * type.
 */
import { post } from '../../operation.ts';

export const postApiPublicFeishuAlert = post()('/api/public/feishu-alert', { open: true });
