import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { ChevronDownIcon } from '../../kit/display/icons.ts';
import { useElementSize } from '../../kit/hooks/use-element-size.ts';
import { Floating } from '../../kit/layers/floating.tsx';
import { usePopup } from '../../kit/layers/popup.ts';

interface ChipRowProps {
  /** The heading of the panel with all chips. */
  heading: string;
  /** Set while a filter is active. */
  onClear?: () => void;
  /** A wrapping set of chips, rendered both in the row and in the panel. */
  children: ReactNode;
}

/** One line of filter chips, with a panel for those that don't fit. */
export function ChipRow({ heading, onClear, children }: ChipRowProps) {
  const [measureRow, row] = useElementSize();
  const [measureChips, chips] = useElementSize();
  const overflows = row.width > 0 && chips.width - row.width > 2;
  const panel = usePopup();
  if (panel.anchor && !overflows) panel.close();

  return (
    <div ref={measureRow} className="mx-4 mt-3 flex h-9.5 shrink-0 items-center gap-1">
      <div className={`min-w-0 grow overflow-hidden ${overflows ? 'mask-r-from-[calc(100%-48px)]' : ''}`}>
        <div ref={measureChips} className="w-max p-1">
          {children}
        </div>
      </div>
      {overflows && (
        <Button look="ghost" size="s" round aria-expanded={Boolean(panel.anchor)} onClick={panel.toggle}>
          更多
          <ChevronDownIcon className={`transition-transform ${panel.anchor ? 'rotate-180' : ''}`} />
        </Button>
      )}
      {panel.anchor && (
        <Floating
          role="dialog"
          aria-label={heading}
          anchor={panel.anchor}
          align="end"
          gap={8}
          onClose={panel.close}
          className="w-80 bg-panel px-4 pt-3 pb-4"
        >
          <div className="mb-2 flex h-7 items-center justify-between">
            <h2 className="font-semibold">{heading}</h2>
            {onClear && (
              <Button look="ghost" size="s" onClick={onClear} className="-mr-2 text-accent">
                清空
              </Button>
            )}
          </div>
          {children}
        </Floating>
      )}
    </div>
  );
}
