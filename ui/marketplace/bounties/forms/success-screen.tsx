import { Button } from '../../../kit/controls/button.tsx';
import { CheckIcon } from '../../../kit/display/icons.ts';

interface SuccessScreenProps {
  eyebrow: string;
  title: string;
  text: string;
  summary: string[];
  onClose: () => void;
}

export function SuccessScreen({ eyebrow, title, text, summary, onClose }: SuccessScreenProps) {
  return (
    <div className="grid min-h-full content-center justify-items-center py-14 text-center">
      <span className="mb-5 grid size-16 place-items-center rounded-full bg-success/15 text-success">
        <CheckIcon className="size-8" />
      </span>
      <div role="status">
        <p className="text-hint font-semibold tracking-widest text-faint">{eyebrow}</p>
        <h3 className="my-1 text-hero font-bold">{title}</h3>
        <p className="text-muted">{text}</p>
      </div>
      <ul className="my-7 flex divide-x divide-line rounded-m bg-raised py-3">
        {summary.filter(Boolean).map((fact) => (
          <li key={fact} className="px-6 last:font-semibold">
            {fact}
          </li>
        ))}
      </ul>
      <Button look="primary" autoFocus ignoreDoubleClick onClick={onClose}>
        返回任务悬赏
      </Button>
    </div>
  );
}
