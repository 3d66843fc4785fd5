/** The online indicator. */
export function PresenceDot({ online = false, className = 'size-2' }: { online?: boolean; className?: string }) {
  // Colour alone tells a screen reader nothing, so the dot is an image with a label.
  return (
    <span
      role="img"
      aria-label={online ? '在线' : '离线'}
      className={`shrink-0 rounded-full ${online ? 'bg-success' : 'bg-faint'} ${className}`}
    />
  );
}
