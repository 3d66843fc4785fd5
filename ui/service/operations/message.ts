import { del, mutationOf, post } from '../operation.ts';

export const postApiMessagePolicy = post<unknown, unknown>()('/api/message/policy');
export const deleteApiMessagePolicy = del<unknown, unknown>()('/api/message/policy');
export const postApiMessageSend = post<unknown, unknown>()('/api/message/send');
export const postApiMessageSendMutation = mutationOf(postApiMessageSend);
