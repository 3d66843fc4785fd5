/*
 * Shows the chosen shop item in a dialog of fixed size, with the preview on the left and the
 * purchase panel on the right. The layout isn't responsive; the whole dialog is scaled down to fit
 * a smaller window.
 */
import { clamp } from '../../kit/clamp.ts';
import { useWindowMeasure } from '../../kit/hooks/use-window-measure.ts';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import { ExchangeItemPreview } from './exchange-item-preview.tsx';
import { ExchangePurchasePanel } from './exchange-purchase-panel.tsx';
import type { ShopItemView } from './shop-item.ts';

/**
 * The two halves fill this width exactly: `w-111` and `w-99` are 444 + 396 = 840 pixels at
 * Tailwind's default spacing.
 */
const WIDTH = 840;
const HEIGHT = 556;

interface ExchangeDetailModalProps {
  open: boolean;
  item?: ShopItemView;
  avatar: string;
  onClose: () => void;
}

/**
 * The tighter direction decides. A window of 1000 × 600 gives min(904 / 840, 528 / 556), about
 * 0.95. The scale stays between 0.84 and 1.
 */
const fittingScale = () => clamp(Math.min((innerWidth - 96) / WIDTH, (innerHeight - 72) / HEIGHT), 0.84, 1);

/** Each opening mounts its own purchase panel, so a late success can't close a later one. */
export const ExchangeDetailModal = resetOnOpen(({ open, item, avatar, onClose }: ExchangeDetailModalProps) => {
  const scale = useWindowMeasure(fittingScale);
  return (
    <DialogShell
      open={open}
      onClose={onClose}
      label={item?.name ?? ''}
      width={WIDTH}
      height={HEIGHT}
      fadeMs={200}
      style={{ transform: `scale(${scale})` }}
      className="energy-rise max-h-none max-w-none flex-row bg-page"
      backdropClassName="place-content-center"
    >
      {item && (
        <>
          <ExchangeItemPreview item={item} avatar={avatar} />
          <ExchangePurchasePanel item={item} onClose={onClose} />
        </>
      )}
    </DialogShell>
  );
});
