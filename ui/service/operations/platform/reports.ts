import { post } from '../../operation.ts';

export interface ReportTarget {
  target_type: 'user' | 'message';
  target_id: string;
  /** The reason's label, as shown to the user. */
  reason: string;
  detail?: string;
  /** Where the report was made: `source`, plus fields specific to it. */
  context: Record<string, unknown>;
}

export const postApiReports = post<unknown, ReportTarget>()('/api/reports');
