/**
 * Builds image paths for the energy screens and names shared item pictures.
 */
export const stationImage = (file: string) => `/images/energy-supply/${file}`;

export const ITEM_PLACEHOLDER = stationImage('item-placeholder.webp');
export const DEFAULT_ITEM_IMAGE = '/images/store/default-item.png';
