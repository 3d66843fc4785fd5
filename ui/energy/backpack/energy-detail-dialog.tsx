import { useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { DialogTitleBar } from '../../kit/layers/dialog-title-bar.tsx';
import { DateRangeField } from '../ledger/date-range-field.tsx';
import { LedgerTable } from '../ledger/ledger-table.tsx';
import type { DateRange } from '../ledger/local-day.ts';

const login = (time: string) => ({ content: '每日登录', amount: '+100能量', time });

const ENERGY_DETAIL_SAMPLE_ROWS = [
  ...Array.from({ length: 7 }, () => login('2026-05-21 01:01:57')),
  login('2026-05-20 12:30:00'),
  { content: '邀请新用户', amount: '+200能量', time: '2026-05-19 09:15:22' },
  login('2026-05-18 08:00:11'),
].map((row, place) => ({ ...row, id: String(place) }));

const THEME = { background: '#26282d', border: '#2c2e34', accent: '#00d3dd' };

/** Shows hard-coded rows for any range. The ledger with real data is the station's `EnergyDetailModal`. */
export function EnergyDetailDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const [range, setRange] = useState<DateRange>({});
  if (!open) return null;
  return (
    <DialogShell onClose={onClose} closeOnEscape={false} label="能量明细" width={830} height={624} className="bg-page">
      <DialogTitleBar title="能量明细">
        <CloseButton onClick={onClose} />
      </DialogTitleBar>
      <div className="flex min-h-0 grow flex-col gap-4 px-6 pt-4 pb-6">
        <DateRangeField popupId="energy-detail-calendar" theme={THEME} value={range} onChange={setRange} />
        <LedgerTable lines={ENERGY_DETAIL_SAMPLE_ROWS} />
      </div>
    </DialogShell>
  );
}
