import { type ComponentType, useEffect } from 'react';
import { ErrorBoundary } from './error-boundary.tsx';
import { createStore, type Observable, useStore } from './store.ts';

export type OnDemand<Props> = ComponentType<Props> & {
  /** Loads the code ahead, so that the first showing waits for nothing. */
  load(): Promise<void>;
};

interface ShownProps<Props> {
  loaded: Observable<ComponentType<Props> | undefined>;
  load: () => Promise<void>;
  loadAtMount: boolean;
  input: Props;
}

function Shown<Props extends object>({ loaded, load, loadAtMount, input }: ShownProps<Props>) {
  const Component = useStore(loaded);
  const wanted = !('open' in input) || Boolean(input.open);
  useEffect(() => {
    if (wanted || loadAtMount) void load();
  }, [wanted, loadAtMount, load]);
  if (!Component) return null;
  const { onClose } = input as { onClose?: () => void };
  if (!onClose) return <Component {...input} />;
  // A dialog's own hooks run above its shell, whose boundary can't catch what they throw.
  return (
    <ErrorBoundary resetKey={wanted} fallback={(retry) => wanted && <CrashDialog onRetry={retry} onClose={onClose} />}>
      <Component {...input} />
    </ErrorBoundary>
  );
}

const CrashDialog = onDemand(async () => (await import('./layers/crash-dialog.tsx')).CrashDialog);

/**
 * A component whose code is loaded when it is first shown; for a dialog that is when its `open` first turns true.
 * `loadAtMount` is for a dialog that has work to do while it is closed.
 * Without React's own `lazy`: that one holds back what it loaded for up to 300 ms.
 */
export function onDemand<Props extends object>(
  get: () => Promise<ComponentType<Props>>,
  { loadAtMount = false } = {},
): OnDemand<Props> {
  const loaded = createStore<ComponentType<Props> | undefined>(undefined);
  const load = async () => {
    if (loaded.get()) return;
    const component = await get();
    loaded.set(() => component);
  };
  return Object.assign(
    (input: Props) => <Shown loaded={loaded} load={load} loadAtMount={loadAtMount} input={input} />,
    { load },
  );
}
