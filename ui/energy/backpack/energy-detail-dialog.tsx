/*
 * Lists ledger entries in a dialog, page by page, for an optional date range. The dialog holds the
 * range and Entries holds the page; another range changes the key of Entries, which remounts it at
 * page 1.
 */
import { useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { Pager } from '../../kit/controls/pager.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { DialogTitleBar } from '../../kit/layers/dialog-title-bar.tsx';
import { DateRangeField } from '../ledger/date-range-field.tsx';
import { ledgerDateWindow } from '../ledger/ledger.ts';
import { LedgerTable } from '../ledger/ledger-table.tsx';
import type { DateRange } from '../ledger/local-day.ts';
import { useLedgerPage } from '../ledger/use-ledger-page.ts';

const THEME = { background: '#26282d', border: '#2c2e34', accent: '#00d3dd' };
const PAGE_SIZE = 50;

/** The ledger's entries without its totals and presets. */
export function EnergyDetailDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  // The range outlives a closing as long as the caller keeps this component mounted, while the
  // page is lost because Entries unmounts.
  const [range, setRange] = useState<DateRange>({});
  if (!open) return null;
  return (
    <DialogShell onClose={onClose} closeOnEscape={false} label="能量明细" width={830} height={624} className="bg-page">
      <DialogTitleBar title="能量明细">
        <CloseButton onClick={onClose} />
      </DialogTitleBar>
      <div className="flex min-h-0 grow flex-col gap-4 px-6 pt-4 pb-6">
        <DateRangeField popupId="energy-detail-calendar" theme={THEME} value={range} onChange={setRange} />
        <Entries key={`${range.from} ${range.to}`} range={range} />
      </div>
    </DialogShell>
  );
}

function Entries({ range }: { range: DateRange }) {
  const [page, setPage] = useState(1);
  const ledger = useLedgerPage(ledgerDateWindow('all', range), page, PAGE_SIZE);
  // A full page is taken as a sign of more: 50 rows offer a next page, 49 don't. If the last page
  // is exactly full, the one after it is empty, and page > 1 keeps the pager there for the way
  // back.
  const hasNext = ledger.rows.length >= PAGE_SIZE;
  return (
    <>
      <LedgerTable key={page} {...ledger} />
      {(page > 1 || hasNext) && <Pager label="明细分页" page={page} hasNext={hasNext} onChange={setPage} />}
    </>
  );
}
