import { type ComponentType, createContext, use, useLayoutEffect, useRef, useState } from 'react';

/** False in a page or a tab's pane that stays mounted while another is shown. Its dialogs are hidden with it. */
export const PaneShown = createContext(true);

/** False inside a dialog during its exit animation. */
export const DialogShown = createContext(true);

/** Resets a dialog's state each time it opens, while keeping it mounted for its exit animation. */
export function resetOnOpen<Props extends { open: boolean }>(Dialog: ComponentType<Props>): ComponentType<Props> {
  return function ResetOnOpen(props: Props) {
    const [{ open, openings }, setLast] = useState({ open: props.open, openings: 0 });
    if (props.open !== open) setLast({ open: props.open, openings: openings + Number(props.open) });
    return <Dialog key={openings} {...props} />;
  };
}

/** For a response that may come after its dialog was closed: `const isOpen = useIsOpen(open); … if (isOpen()) onClose();` */
export function useIsOpen(open: boolean): () => boolean {
  const shown = use(DialogShown) && open;
  const current = useRef(shown);
  useLayoutEffect(() => {
    current.current = shown;
    return () => {
      current.current = false;
    };
  }, [shown]);
  return () => current.current;
}
