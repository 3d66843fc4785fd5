import { PlainDialog } from '../kit/layers/plain-dialog.tsx';

export interface EnergySupplyOverlayProps {
  open: boolean;
  onClose: () => void;
}

export function EnergySupplyOverlay({ open, onClose }: EnergySupplyOverlayProps) {
  return open ? <PlainDialog title="能量补给站" onClose={onClose} /> : null;
}
