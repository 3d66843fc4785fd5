import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { desktop } from '../../service/desktop.ts';

/** Installs an update that has been downloaded. */
export function UpdateButton({ version }: { version: string }) {
  const [installing, setInstalling] = useState(false);

  const install = async () => {
    setInstalling(true);
    // On success the button stays busy: the application is about to quit.
    const started = await desktop.updater?.installDownloadedUpdate().catch((error) => {
      console.error('[TitleBar] 安装已下载更新失败:', error);
    });
    if (!started) setInstalling(false);
  };

  return (
    <Tooltip label={`v${version}`}>
      <Button size="s" look="primary" disabled={installing} onClick={() => void install()}>
        {installing ? '更新中' : '更新'}
      </Button>
    </Tooltip>
  );
}
