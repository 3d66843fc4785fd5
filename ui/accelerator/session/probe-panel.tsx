import { asNumber } from '../../kit/record.ts';
import { useStore } from '../../kit/store.ts';
import type { AcceleratorSession, SessionState } from './accelerator-session.ts';

const figure = (value: unknown) => ((asNumber(value) ?? 0) > 0 ? String(value) : '');

const FIELDS = [
  { label: '延迟', unit: 'ms', read: ({ probe }: SessionState) => figure(probe?.node_delay) },
  { label: '丢包率', unit: '%', read: ({ probe }: SessionState) => figure(probe?.node_loss) },
  { label: '加速线路', read: ({ route }: SessionState) => route },
];

interface ProbePanelProps {
  session: AcceleratorSession;
  /** Whether the selected game is the accelerated one. */
  active: boolean;
}

function ProbeField({ session, active, label, unit, read }: ProbePanelProps & (typeof FIELDS)[number]) {
  const value = useStore(session, (state) => (active ? read(state) : ''));
  return (
    <div className="min-w-0 px-5">
      <dt className="text-note text-muted">{label}</dt>
      <dd className="mt-1 flex h-9 items-baseline gap-1 text-note text-muted">
        <span
          className={`truncate font-semibold tabular-nums ${unit ? 'text-hero' : 'self-center text-title'} ${value ? 'text-text' : ''}`}
        >
          {value || '--'}
        </span>
        {unit}
      </dd>
    </div>
  );
}

export function ProbePanel(props: ProbePanelProps) {
  return (
    <dl className="grid grid-cols-[1fr_1fr_1.3fr] divide-x divide-line py-4">
      {FIELDS.map((field) => (
        <ProbeField key={field.label} {...props} {...field} />
      ))}
    </dl>
  );
}
