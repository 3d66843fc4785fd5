/*
 * Shows the options menu of a shared screen, placed above the button that opened it. The user's
 * own share can be set up or stopped; someone else's can only be stopped from being watched.
 */
import { useEffect } from 'react';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import type { Anchor } from '../../kit/layers/place.ts';

interface ScreenShareTileMenuProps {
  anchor: Element | Anchor;
  isLocalMode: boolean;
  onClose: () => void;
  onOpenSettings?: () => void;
  /**
   * Called for both labels of the last item; the caller decides what stopping means.
   */
  onStopShare?: () => void;
}

export function ScreenShareTileMenu({ anchor, isLocalMode, onClose, ...on }: ScreenShareTileMenuProps) {
  // A resize can move the anchor away from the open menu, so the menu closes.
  useEffect(() => {
    window.addEventListener('resize', onClose);
    return () => window.removeEventListener('resize', onClose);
  }, [onClose]);
  return (
    <Menu
      modal
      aria-label="屏幕共享菜单"
      {...{ anchor, onClose }}
      side="top"
      align="end"
      gap={8}
      width={188}
      className="[&>button]:h-9.5"
    >
      {isLocalMode && <MenuItem onSelect={on.onOpenSettings}>更改屏幕分享设置</MenuItem>}
      <MenuItem danger onSelect={on.onStopShare}>
        {isLocalMode ? '停止屏幕分享' : '停止观看'}
      </MenuItem>
    </Menu>
  );
}
