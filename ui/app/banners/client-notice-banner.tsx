import { useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { AlertIcon, MegaphoneIcon, WarningIcon } from '../../kit/display/icons.ts';
import { useNow } from '../../kit/hooks/use-now.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { readStored, writeStored } from '../../service/storage.ts';
import { type ClientNotice, clientNotice } from './client-notice.ts';
import { MaintenanceScreen } from './maintenance-screen.tsx';

/** The service's notice below the title bar, or its maintenance screen over everything. */
export function ClientNoticeBanner() {
  const config = useClientOperationsConfig();
  const now = useNow(60_000);
  const maintenance = config.section('maintenance');
  if (maintenance.enabled === true) return <MaintenanceScreen {...maintenance} />;
  const notice = clientNotice(config, now);
  return notice && <NoticeStrip key={notice.version} notice={notice} />;
}

const looks = {
  info: 'bg-accent-soft [&>svg]:text-accent',
  warning: 'bg-warning/15 [&>svg]:text-warning',
  critical: 'bg-danger/20 [&>svg]:text-danger-text',
};
const signs = { info: <MegaphoneIcon />, warning: <WarningIcon />, critical: <AlertIcon /> };

function NoticeStrip({ notice: { version, title, content, level, dismissible } }: { notice: ClientNotice }) {
  const key = `zovo:client-notice-dismissed:${version}`;
  const [dismissed, setDismissed] = useState(() => readStored(key) === 1);
  if (dismissed) return null;

  const dismiss = () => {
    writeStored(key, 1);
    setDismissed(true);
  };
  return (
    <section
      aria-label={title}
      className={`flex shrink-0 items-start gap-2.5 py-2 pr-3 pl-5 text-note [&>svg]:mt-1.5 [&>svg]:size-4.5 [&>svg]:shrink-0 ${looks[level]}`}
    >
      {signs[level]}
      <p className="max-h-24 min-w-0 grow overflow-y-auto py-1.5 wrap-anywhere whitespace-pre-wrap select-text">
        <b className="mr-3 font-semibold">{title}</b>
        {content}
      </p>
      {dismissible && <CloseButton onClick={dismiss} />}
    </section>
  );
}
