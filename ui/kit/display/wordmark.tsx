/** The Zovo logo with its sound wave: 72 px wide in title bars, in the current text colour. */
export function Wordmark({ className = 'w-18 text-muted' }: { className?: string }) {
  return (
    <svg role="img" aria-label="ZOVO" viewBox="0 0 184 64" fill="none" strokeLinecap="round" className={className}>
      <path
        d="M10 16h28L12 48h28M67 16a16 16 0 1 0 0 32 16 16 0 0 0 0-32zM94 16l14 32 14-32M147 16a16 16 0 1 0 0 32 16 16 0 0 0 0-32z"
        stroke="currentColor"
        strokeWidth="9"
        strokeLinejoin="round"
      />
      <path d="M174 19a27 27 0 0 1 0 26" stroke="var(--color-accent)" strokeWidth="4.5" />
    </svg>
  );
}
