/** For loading states without a known layout; lists use skeletons, and buttons their busy state. */
export function Spinner({ label = '加载中', className = 'size-5' }: { label?: string; className?: string }) {
  return (
    <svg role="status" aria-label={label} viewBox="0 0 24 24" fill="none" className={`animate-spin ${className}`}>
      <circle cx="12" cy="12" r="9" stroke="currentColor" strokeWidth="2.5" opacity=".2" />
      <path d="M12 3a9 9 0 0 1 9 9" stroke="var(--color-accent)" strokeWidth="2.5" strokeLinecap="round" />
    </svg>
  );
}
