import { useEffect, useState } from 'react';
import { shellErrorText } from '../../service/desktop.ts';

export interface ShellList<Item> {
  items: readonly Item[];
  loading: boolean;
  error?: string;
}

/** A picker's items, fetched from the desktop shell at every opening. A response after closing is ignored. */
export function useShellList<Item>(open: boolean, list: () => Promise<Item[]>, failure: string): ShellList<Item> {
  const [state, setState] = useState<ShellList<Item>>({ items: [], loading: true });
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setState({ items: [], loading: true });
  }
  useEffect(() => {
    let wanted = open;
    if (open) {
      list().then(
        (items) => wanted && setState({ items, loading: false }),
        (error) => wanted && setState({ items: [], loading: false, error: shellErrorText(error, failure) }),
      );
    }
    return () => {
      wanted = false;
    };
  }, [open, list, failure]);
  return state;
}
