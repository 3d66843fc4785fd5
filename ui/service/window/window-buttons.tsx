import { useEffect, useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CloseIcon, MaximizeIcon, MinimizeIcon, RestoreIcon } from '../../kit/display/icons.ts';
import { desktop } from '../desktop.ts';

/** Minimise, maximise and close buttons for a frameless window; not shown in a browser. */
export function WindowButtons({ maximizable = false }: { maximizable?: boolean }) {
  const control = desktop.windowControl;
  const [maximized, setMaximized] = useState(false);
  useEffect(() => {
    if (!control || !maximizable) return;
    // The state also changes by a double click on the title bar or a system shortcut.
    const look = () => void control.isMaximized().then(setMaximized);
    look();
    addEventListener('resize', look);
    return () => removeEventListener('resize', look);
  }, [maximizable]);

  if (!control) return null;
  return (
    <div className="flex gap-1 [app-region:no-drag]">
      <IconButton label="最小化" tip={false} onClick={() => control.minimize()}>
        <MinimizeIcon />
      </IconButton>
      {maximizable && (
        <IconButton label={maximized ? '还原' : '最大化'} tip={false} onClick={() => control.toggleMaximize()}>
          {maximized ? <RestoreIcon /> : <MaximizeIcon />}
        </IconButton>
      )}
      <IconButton label="关闭" tip={false} className="enabled:hover:bg-danger" onClick={() => control.close()}>
        <CloseIcon />
      </IconButton>
    </div>
  );
}
