import { useEffect, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { desktop } from '../../service/desktop.ts';

/** Installs an update that was downloaded while this page was open. */
export function UpdateButton() {
  const [version, setVersion] = useState<string>();
  const [installing, setInstalling] = useState(false);
  useEffect(() => desktop.updater?.onUpdateDownloaded((update) => setVersion(update.version)), []);

  const install = async () => {
    setInstalling(true);
    // A true answer leaves it so: the application is about to quit.
    const started = await desktop.updater?.installDownloadedUpdate().catch((error) => {
      console.error('[TitleBar] 安装已下载更新失败:', error);
    });
    if (!started) setInstalling(false);
  };

  return (
    version && (
      <Tooltip label={`v${version}`}>
        <Button size="s" look="primary" disabled={installing} onClick={() => void install()}>
          {installing ? '更新中' : '更新'}
        </Button>
      </Tooltip>
    )
  );
}
