import { type ComponentType, useEffect } from 'react';
import { ErrorBoundary } from './error-boundary.tsx';
import { createStore, type Observable, useStore } from './store.ts';

export type OnDemand<Props> = ComponentType<Props> & {
  /** Preloads the code, so that the first render doesn't wait. */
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
  // A dialog's own hooks run outside its shell, whose error boundary can't catch their errors.
  return (
    <ErrorBoundary resetKey={wanted} fallback={(retry) => wanted && <CrashDialog onRetry={retry} onClose={onClose} />}>
      <Component {...input} />
    </ErrorBoundary>
  );
}

const CrashDialog = onDemand(async () => (await import('./layers/crash-dialog.tsx')).CrashDialog);

/**
 * A component whose code is loaded when it is first shown; for a dialog, when `open` first becomes true. `loadAtMount`
 * is for a dialog that has work to do while closed. Avoids `React.lazy`, which delays the loaded component by up to 300
 * ms.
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
