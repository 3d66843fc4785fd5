import { CrashNotice } from '../display/crash-notice.tsx';
import { DialogShell } from './dialog-shell.tsx';

/** The fallback for a dialog that threw outside its own shell. */
export function CrashDialog({ onRetry, onClose }: { onRetry: () => void; onClose: () => void }) {
  return (
    <DialogShell label="页面出错了" onClose={onClose}>
      <CrashNotice onRetry={onRetry} onClose={onClose} />
    </DialogShell>
  );
}
