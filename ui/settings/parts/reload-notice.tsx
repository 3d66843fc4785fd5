import { Button } from '../../kit/controls/button.tsx';
import { AlertIcon } from '../../kit/display/icons.ts';

/** Says that something couldn't be loaded, above what is still known of it. */
export function ReloadNotice({ text, onReload }: { text: string; onReload: () => unknown }) {
  return (
    <div role="alert" className="mb-5 flex items-center gap-2 rounded-m bg-raised py-2 pr-2 pl-4">
      <AlertIcon className="size-4.5 text-danger-text" />
      <span className="grow">{text}</span>
      <Button look="ghost" size="s" onClick={() => onReload()}>
        重新加载
      </Button>
    </div>
  );
}
