/*
 * Renders a promotion button with a dot that disappears once the promotion has been read, a flag
 * kept outside React.
 */
import { useSyncExternalStore } from 'react';
import { Button } from '../kit/controls/button.tsx';
import { BoltIcon } from '../kit/display/icons.ts';
import { isEnergyPromoRead, markEnergyPromoRead, onEnergyPromoRead } from '../service/promotions/energy-promo.ts';

/** A header button that opens the energy station. Shown only in very wide windows. */
export function EnergyPromoButton({ onOpen }: { onOpen: () => void }) {
  // Subscribes with the first function and reads the flag with the second.
  const isRead = useSyncExternalStore(onEnergyPromoRead, isEnergyPromoRead);
  return (
    <Button
      size="s"
      round
      title="进入能量补给站"
      onClick={() => {
        // Marks first, so the dot goes whatever `onOpen` does.
        markEnergyPromoRead();
        onOpen();
      }}
      className="bg-warning/12 text-warning max-[1536px]:hidden"
    >
      <BoltIcon />
      开黑获取能量值，兑换超值好礼！
      {!isRead && <span className="size-1.5 rounded-full bg-danger" />}
    </Button>
  );
}
