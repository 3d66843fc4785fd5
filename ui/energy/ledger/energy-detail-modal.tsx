/*
 * Shows the energy ledger in a dialog with totals, paged entries, presets, a date range and a
 * choice of page size. Ledger keeps the filters and the page in one view object and passes its
 * period and page, with the page size, to useLedgerPage. The rows that come back feed the totals,
 * the table, the count and the pager.
 */
import { useState } from 'react';
import { Chips } from '../../kit/controls/chips.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { Pager } from '../../kit/controls/pager.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { DialogTitleBar } from '../../kit/layers/dialog-title-bar.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import { ChoiceMenu } from '../choice-menu.tsx';
import { EnergyIcon } from '../energy-icon.tsx';
import { DateRangeField } from './date-range-field.tsx';
import {
  ENERGY_LEDGER_PAGE_SIZES,
  ENERGY_LEDGER_PRESETS,
  type EnergyLedgerTotals,
  formatSignedAmount,
  type LedgerPreset,
  ledgerDateWindow,
  ledgerTotals,
} from './ledger.ts';
import { LedgerTable } from './ledger-table.tsx';
import type { DateRange } from './local-day.ts';
import { useLedgerPage } from './use-ledger-page.ts';

/**
 * The sizes are their own ids, so a chosen option goes straight into pageSize; 10 is shown as
 * 10条/页.
 */
const PAGE_SIZE_OPTIONS = ENERGY_LEDGER_PAGE_SIZES.map((id) => ({ id, label: `${id}条/页` }));

/**
 * The period is worked out when a filter is chosen and not on each render, so turning pages keeps
 * the same window. Each new filter starts at page 1, and a preset without a range clears the
 * chosen days.
 */
const viewOf = (preset: LedgerPreset, range: DateRange = {}) => ({
  preset,
  range,
  period: ledgerDateWindow(preset, range),
  page: 1,
});

export const EnergyDetailModal = resetOnOpen(({ open, onClose }: { open: boolean; onClose: () => void }) => (
  <DialogShell
    open={open}
    onClose={onClose}
    label="能量明细"
    width={830}
    height={736}
    fadeMs={200}
    className="energy-rise bg-page"
  >
    <DialogTitleBar title="能量明细" icon={<EnergyIcon size={22} />}>
      <CloseButton onClick={onClose} />
    </DialogTitleBar>
    <Ledger />
  </DialogShell>
));

function Ledger() {
  const [view, setView] = useState(() => viewOf('7days'));
  const [pageSize, setPageSize] = useState(10);
  const { preset, range, period, page } = view;
  // Copies the view, so the filters and their period stay as they are while the page changes.
  const turnTo = (next: number) => setView({ ...view, page: next });

  const ledger = useLedgerPage(period, page, pageSize);
  const { query, rows } = ledger;

  // Choosing days switches the preset to 'all', and choosing a preset drops the days, so the two
  // controls don't narrow the ledger at the same time.
  return (
    <div className="flex min-h-0 grow flex-col gap-4 px-6 py-4">
      <div className="flex items-center justify-between">
        <DateRangeField
          popupId="energy-supply-calendar"
          value={range}
          onChange={(chosen) => setView(viewOf('all', chosen))}
        />
        <Chips
          label="时间范围"
          chips={ENERGY_LEDGER_PRESETS}
          value={preset}
          onChange={(chosen) => setView(viewOf(chosen))}
        />
      </div>
      <Totals {...ledgerTotals(rows, query.data?.data?.balance)} />
      <LedgerTable key={page} {...ledger} />
      <div className="grid grid-cols-[1fr_auto_1fr] items-center justify-items-end text-note">
        <p className="justify-self-start text-faint">{`共 ${rows.length} 条${query.isRefetching ? '，刷新中' : ''}`}</p>
        <Pager label="明细分页" page={page} hasNext={rows.length >= pageSize} onChange={turnTo} />
        <ChoiceMenu
          text={`${pageSize}条/页`}
          minWidth={96}
          options={PAGE_SIZE_OPTIONS}
          selected={pageSize}
          onChoose={(size) => {
            // The old page number would point at other entries under the new size: page 3 covers
            // entries 21 to 30 at 10 per page, but 41 to 60 at 20. Both updates happen in one
            // handler, so React can render them together instead of asking for the old page at the
            // new size.
            setPageSize(size);
            turnTo(1);
          }}
        />
      </div>
    </div>
  );
}

/**
 * Gains and spending get a formatted sign, while the balance is printed as it comes.
 */
function Totals({ totalGain, totalSpend, balance }: EnergyLedgerTotals) {
  const totals = {
    累计获得: formatSignedAmount(totalGain),
    累计消耗: formatSignedAmount(totalSpend),
    当前余额: balance,
  };
  // Object.entries keeps the order in which the names were written, so the three columns follow
  // the object above. Each name is both the label and the React key.
  return (
    <dl className="grid grid-cols-3 divide-x divide-line rounded-m bg-panel py-3">
      {Object.entries(totals).map(([name, value]) => (
        <div key={name} className="px-5">
          <dt className="text-hint text-faint">{name}</dt>
          <dd className="flex items-center gap-1.5 text-title font-semibold tabular-nums">
            {value}
            <EnergyIcon />
          </dd>
        </div>
      ))}
    </dl>
  );
}
