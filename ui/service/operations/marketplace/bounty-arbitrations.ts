import { post } from '../../operation.ts';

export const postApiBountyArbitrationsByIdEvidence = post<unknown, unknown>()('/api/bounty-arbitrations/{id}/evidence');
