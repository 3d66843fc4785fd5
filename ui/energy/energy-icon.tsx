import { Picture } from '../kit/display/picture.tsx';
import { stationImage } from './images.ts';

interface EnergyIconProps {
  /** The coin is used beside prices, the dot beside rewards, the card's icon in the shop's grid. */
  kind?: 'energy' | 'energy-coin' | 'energy-dot' | 'card-energy';
  size?: number;
}

export function EnergyIcon({ kind = 'energy', size = 16 }: EnergyIconProps) {
  return (
    <Picture src={stationImage(`icon-${kind}.svg`)} width={size} height={size} loading="eager" className="shrink-0" />
  );
}
