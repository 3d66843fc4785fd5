/*
 * Sets the document title, then shows the accelerator screen while the `accelerator_service`
 * operation is enabled, or else a centred notice that the service is unavailable for now.
 */
import { useDocumentTitle } from '../kit/hooks/use-document-title.ts';
import { useClientOperationsConfig } from '../service/runtime-config.ts';
import { AcceleratorPanel } from './accelerator-panel.tsx';

export default function AcceleratorPage() {
  useDocumentTitle('ZOVO - 游戏加速');
  if (useClientOperationsConfig().isEnabled('accelerator_service')) return <AcceleratorPanel />;
  return (
    <div className="grid h-full place-content-center gap-1 text-center">
      <h1 className="text-title font-semibold">加速服务暂不可用</h1>
      <p className="text-muted">服务正在调整，请稍后再试。</p>
    </div>
  );
}
