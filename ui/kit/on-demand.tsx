import { type ComponentType, useEffect } from 'react';
import { createStore, type Store, useStore } from './store.ts';

type Loaded<Props> = Store<ComponentType<Props> | undefined>;

interface OnDemandProps<Props> {
  loaded: Loaded<Props>;
  load: () => Promise<ComponentType<Props>>;
  input: Props;
}

function OnDemand<Props extends object>({ loaded, load, input }: OnDemandProps<Props>) {
  const Component = useStore(loaded);
  const wanted = !('open' in input) || Boolean(input.open);
  useEffect(() => {
    if (wanted && !loaded.get()) void load().then((component) => loaded.set(() => component));
  }, [wanted, loaded, load]);
  return Component && <Component {...input} />;
}

/**
 * A component whose code is loaded when it is first shown; for a dialog that is when its `open` first turns true.
 * Without React's own `lazy`: that one holds back what it loaded for up to 300 ms.
 */
export function onDemand<Props extends object>(load: () => Promise<ComponentType<Props>>): ComponentType<Props> {
  const loaded: Loaded<Props> = createStore<ComponentType<Props> | undefined>(undefined);
  return (input) => <OnDemand loaded={loaded} load={load} input={input} />;
}
