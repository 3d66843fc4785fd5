import { post } from '../../operation.ts';

export interface ReportTarget {
  target_type: 'user' | 'message';
  target_id: string;
  /** As it was shown. */
  reason: string;
  detail?: string;
  /** Where the report was made: `source`, and fields of that place. */
  context: Record<string, unknown>;
}

export const postApiReports = post<unknown, ReportTarget>()('/api/reports');
