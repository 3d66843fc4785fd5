import { Button } from '../controls/button.tsx';

/** The fallback for a page or a dialog's content that threw during render. */
export function CrashNotice({ onRetry, onClose }: { onRetry: () => void; onClose?: () => void }) {
  return (
    <div role="alert" className="grid h-full place-content-center justify-items-center gap-3 px-16 py-12 text-muted">
      页面出错了
      <div className="flex gap-2.5">
        {onClose && <Button onClick={onClose}>关闭</Button>}
        <Button onClick={onRetry}>重试</Button>
      </div>
    </div>
  );
}
