import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { Pager } from '../../kit/controls/pager.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { DialogTitleBar } from '../../kit/layers/dialog-title-bar.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import { recordsOf } from '../../kit/record.ts';
import { getApiPointsOptions } from '../../service/operations/points.ts';
import { ChoiceMenu } from '../choice-menu.tsx';
import { EnergyIcon } from '../energy-icon.tsx';
import { DateRangeField } from './date-range-field.tsx';
import {
  ENERGY_LEDGER_PAGE_SIZES,
  ENERGY_LEDGER_PRESETS,
  type EnergyLedgerRow,
  type EnergyLedgerTotals,
  formatSignedAmount,
  type LedgerPreset,
  ledgerDateWindow,
  ledgerRows,
  ledgerTotals,
} from './ledger.ts';
import { type LedgerLine, LedgerTable } from './ledger-table.tsx';
import { type DateRange, dayText } from './local-day.ts';

const PAGE_SIZE_OPTIONS = ENERGY_LEDGER_PAGE_SIZES.map((id) => ({ id, label: `${id}条/页` }));

const viewOf = (preset: LedgerPreset, range: DateRange = {}) => ({
  preset,
  range,
  period: ledgerDateWindow(preset, range),
  page: 1,
});

const lineOf = ({ id, label, amount, time }: EnergyLedgerRow): LedgerLine => ({
  id,
  content: label,
  amount: `${formatSignedAmount(amount)}能量`,
  time,
  spent: amount < 0,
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
  const turnTo = (next: number) => setView({ ...view, page: next });

  const dates = period && { start_date: dayText(period.start), end_date: dayText(period.end) };
  const { data, isPending, isError, isRefetching, refetch } = useQuery(
    getApiPointsOptions({ query: { page, page_size: pageSize, ...dates } }),
  );
  const rows = ledgerRows(recordsOf(data?.data?.logs), period);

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
      <Totals {...ledgerTotals(rows, data?.data?.balance)} />
      <LedgerTable key={page} lines={isError ? [] : rows.map(lineOf)}>
        {isPending && <LoadingState className="p-5" />}
        {isError && (
          <Button look="ghost" onClick={() => refetch()}>
            加载失败，点击重试
          </Button>
        )}
        {!isPending && !isError && rows.length === 0 && <EmptyState title="暂无能量明细" />}
      </LedgerTable>
      <div className="grid grid-cols-[1fr_auto_1fr] items-center justify-items-end text-note">
        <p className="justify-self-start text-faint">{`共 ${rows.length} 条${isRefetching ? '，刷新中' : ''}`}</p>
        <Pager label="明细分页" page={page} hasNext={rows.length >= pageSize} onChange={turnTo} />
        <ChoiceMenu
          text={`${pageSize}条/页`}
          minWidth={96}
          options={PAGE_SIZE_OPTIONS}
          selected={pageSize}
          onChoose={(size) => {
            setPageSize(size);
            turnTo(1);
          }}
        />
      </div>
    </div>
  );
}

function Totals({ totalGain, totalSpend, balance }: EnergyLedgerTotals) {
  const totals = {
    累计获得: formatSignedAmount(totalGain),
    累计消耗: formatSignedAmount(totalSpend),
    当前余额: balance,
  };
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
