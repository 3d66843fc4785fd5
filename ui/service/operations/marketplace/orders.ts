import { del, get, post } from '../../operation.ts';

export const getApiOrders = get()('/api/orders');
export const postApiOrders = post<unknown, unknown>()('/api/orders');
export const getApiOrdersById = get()('/api/orders/{id}');
export const postApiOrdersByIdAccept = post()('/api/orders/{id}/accept');
export const postApiOrdersByIdCancel = post<unknown, unknown>()('/api/orders/{id}/cancel');
export const postApiOrdersByIdConfirm = post()('/api/orders/{id}/confirm');
export const getApiOrdersByIdContact = get()('/api/orders/{id}/contact');
export const postApiOrdersByIdEnd = post()('/api/orders/{id}/end');
export const getApiOrdersByIdEvidence = get()('/api/orders/{id}/evidence');
export const postApiOrdersByIdEvidence = post<unknown, unknown>()('/api/orders/{id}/evidence');
export const deleteApiOrdersByIdEvidenceByEvidenceId = del()('/api/orders/{id}/evidence/{evidence_id}');
export const postApiOrdersByIdPay = post()('/api/orders/{id}/pay');
export const postApiOrdersByIdQuote = post<unknown, unknown>()('/api/orders/{id}/quote');
export const postApiOrdersByIdQuoteByQuoteIdByAction = post()('/api/orders/{id}/quote/{quote_id}/{action}');
export const postApiOrdersByIdReview = post<unknown, unknown>()('/api/orders/{id}/review');
export const postApiOrdersByIdStart = post()('/api/orders/{id}/start');
export const postApiOrdersByIdVoiceRoom = post()('/api/orders/{id}/voice-room');
