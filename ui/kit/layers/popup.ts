import { type MouseEvent, useCallback, useState } from 'react';
import type { Anchor } from './place.ts';

/**
 * A pop-up's open state and anchor. `const menu = usePopup();` `<IconButton label="更多" onClick={menu.toggle}>` or `<li
 * onContextMenu={menu.openHere}>`, then `{menu.anchor && <Menu anchor={menu.anchor} onClose={menu.close}>…</Menu>}`
 */
export function usePopup() {
  const [anchor, setAnchor] = useState<Element | Anchor>();
  return {
    anchor,
    close: useCallback(() => setAnchor(undefined), []),
    /** Opens beside the pressed element, or closes. */
    toggle: useCallback(({ currentTarget }: MouseEvent) => setAnchor((open) => (open ? undefined : currentTarget)), []),
    /** Opens at the pointer, instead of the native context menu. */
    openHere: useCallback((event: MouseEvent) => {
      event.preventDefault();
      setAnchor({ x: event.clientX, y: event.clientY });
    }, []),
  };
}
