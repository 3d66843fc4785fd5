/**
 * Draws a horizontal bar whose filled part is `percent` of its width, in the colour of its tone.
 * The same number goes to assistive technology as the current value.
 */
const tones = { accent: 'bg-accent', warning: 'bg-warning', danger: 'bg-danger' };

interface ProgressBarProps {
  /** Its accessible name. */
  label: string;
  /**
   * From 0 to 100, as it is used unchanged as a CSS width; fractions work too.
   */
  percent: number;
  tone?: keyof typeof tones;
  className?: string;
}

/** `<ProgressBar label="升级进度" percent={40} />` */
export function ProgressBar({ label, percent, tone = 'accent', className = '' }: ProgressBarProps) {
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuenow={percent}
      className={`h-1.5 overflow-hidden rounded-full bg-white/9 ${className}`}
    >
      <div
        style={{ width: `${percent}%` }}
        className={`h-full rounded-full transition-[width] duration-300 ${tones[tone]}`}
      />
    </div>
  );
}
