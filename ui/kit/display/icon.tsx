import type { SVGProps } from 'react';

export type IconProps = Omit<SVGProps<SVGSVGElement>, 'children'>;

/**
 * Creates an icon component for `icons.ts`: 20 px unless a class sets the size (`size-4`), in the text colour.
 * @__NO_SIDE_EFFECTS__
 */
export function icon(d: string) {
  return ({ className = '', ...svg }: IconProps) => (
    <svg
      viewBox="0 0 24 24"
      width={20}
      height={20}
      fill="none"
      stroke="currentColor"
      strokeWidth={1.7}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      className={`shrink-0 ${className}`}
      {...svg}
    >
      <path d={d} />
    </svg>
  );
}
