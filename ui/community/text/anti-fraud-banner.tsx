/*
 * Shows the fraud warning from the service's runtime configuration and opens the help page about
 * fraud. AntiFraudStrip derives a key from the user, the guild and the configured version, and
 * draws the banner unless it was closed or dismissed under that key. Closing lives in component
 * state and ends with it, while dismissing is also written to storage. The settings modal is a
 * sibling of the banner, so the guide stays open when the banner disappears.
 */
import { useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { AlertIcon } from '../../kit/display/icons.ts';
import { SettingsModal } from '../../screens.ts';
import { getRuntimeText, useClientOperationsConfig } from '../../service/runtime-config.ts';
import { dismissFraudWarning, fraudDismissalKey, isFraudWarningDismissed } from './anti-fraud.ts';

/** The anti-fraud banner configured by the service, and the guide that it opens. Hidden once closed or dismissed. */
export function AntiFraudStrip({ userId, guildId }: { userId: string; guildId: string }) {
  const { enabled, version, banner_text } = useClientOperationsConfig().section('anti_fraud');
  const key = fraudDismissalKey(userId, guildId, getRuntimeText(version, 'fallback'));
  // Holding the key rather than a flag brings the banner back when the guild or version changes,
  // with no effect to reset it. The wrapping object tells "closed while the key was undefined"
  // from "not closed yet".
  const [closed, setClosed] = useState<{ key: string | undefined }>();
  const [helpOpen, setHelpOpen] = useState(false);
  // A missing `enabled` counts as on; only an explicit false turns the banner off.
  const visible = enabled !== false && !(closed && closed.key === key) && !isFraudWarningDismissed(key);
  return (
    <>
      {visible && (
        <AntiFraudBanner
          text={getRuntimeText(banner_text, '聊天时谨防网络诈骗，点击查看防骗指南')}
          onGuideOpen={() => setHelpOpen(true)}
          onClose={() => setClosed({ key })}
          onDismiss={() => {
            // Writing to storage renders nothing, so the state change after it is what hides the
            // banner. It also hides it when the key is undefined and nothing can be stored.
            dismissFraudWarning(key);
            setClosed({ key });
          }}
        />
      )}
      <SettingsModal open={helpOpen} onClose={() => setHelpOpen(false)} defaultTab="help" helpFocus="fraud" />
    </>
  );
}

interface AntiFraudBannerProps {
  text: string;
  onClose: () => void;
  onDismiss: () => void;
  onGuideOpen: () => void;
}

function AntiFraudBanner({ text, onClose, onDismiss, onGuideOpen }: AntiFraudBannerProps) {
  return (
    <div className="relative flex h-6.5 shrink-0 justify-center gap-3 bg-warning/10 px-10 text-hint">
      <button
        type="button"
        aria-label="查看防诈骗指南"
        onClick={onGuideOpen}
        className="flex min-w-0 items-center gap-1.5 text-warning hover:underline"
      >
        <AlertIcon className="size-3.5" />
        <span className="truncate">{text}</span>
      </button>
      <button type="button" onClick={onDismiss} className="shrink-0 text-muted transition-colors hover:text-text">
        不再提示
      </button>
      <CloseButton label="关闭防骗提示" size="s" onClick={onClose} className="absolute top-px right-2" />
    </div>
  );
}
