import { useQuery } from '@tanstack/react-query';
import { recordsOf } from '../../kit/record.ts';
import { getApiPointsOptions } from '../../service/operations/points.ts';
import { type DateWindow, ledgerRows } from './ledger.ts';
import { dayText } from './local-day.ts';

/** One page of the user's energy changes, of all time if no period is given. */
export function useLedgerPage(period: DateWindow | undefined, page: number, pageSize: number) {
  const dates = period && { start_date: dayText(period.start), end_date: dayText(period.end) };
  const query = useQuery(getApiPointsOptions({ query: { page, page_size: pageSize, ...dates } }));
  return { query, rows: ledgerRows(recordsOf(query.data?.data?.logs), period) };
}
