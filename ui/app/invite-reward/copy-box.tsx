/*
 * Copies a value on a press and reports the outcome on the button, with a toast after a failure
 * and, where `done` is given, after a success.
 */
import { copyTextToClipboard } from '../../kit/clipboard.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useFlash } from '../../kit/hooks/use-flash.ts';
import { toast } from '../../service/window/toast-store.ts';
import { InfoBox } from './info-box.tsx';

interface CopyBoxProps {
  title: string;
  value?: string;
  action: string;
  /** The message shown after copying. */
  done?: string;
  className?: string;
}

/** A labelled value with a copy button. */
export function CopyBox({ title, value, action, done, className = '' }: CopyBoxProps) {
  const [copied, setCopied] = useFlash<boolean>(2000);

  const copy = async () => {
    // Matches the disabled button: without a value there is a dash to read and nothing to copy.
    if (!value) return;
    const taken = await copyTextToClipboard(value);
    // Also set after a failure, so that the copied label of an earlier success does not remain.
    setCopied(taken);
    if (!taken) toast('error', '复制失败');
    else if (done) toast('success', done);
  };
  return (
    <InfoBox title={title}>
      <span title={value} className={`min-w-0 grow truncate select-text ${className}`}>
        {value || '—'}
      </span>
      <Button size="s" look="primary" disabled={!value} onClick={copy}>
        {copied ? '已复制' : action}
      </Button>
    </InfoBox>
  );
}
