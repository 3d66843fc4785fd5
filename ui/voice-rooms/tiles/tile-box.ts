export interface TileSize {
  compact?: boolean;
  /** As wide as its cell, at 33:20; else of a fixed size. */
  fluid?: boolean;
}

/** The classes that give every kind of tile, and the gap that a staged share leaves, the same size. */
export const tileBox = ({ compact, fluid }: TileSize): string =>
  fluid ? 'aspect-33/20 w-full' : compact ? 'h-[191px] w-[307px] shrink-0' : 'h-[300px] w-[495px] shrink-0';
