/**
 * Draws a small dot that screen readers announce by its label.
 */
export const UnreadDot = ({ label = '未读', className = '' }: { label?: string; className?: string }) => (
  <span role="img" aria-label={label} className={`size-1.5 shrink-0 rounded-full bg-danger ${className}`} />
);
