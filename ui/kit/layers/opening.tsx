import { type ComponentType, useLayoutEffect, useRef, useState } from 'react';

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
  const current = useRef(open);
  useLayoutEffect(() => {
    current.current = open;
    return () => {
      current.current = false;
    };
  }, [open]);
  return () => current.current;
}
