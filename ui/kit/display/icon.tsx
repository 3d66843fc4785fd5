import type { SVGProps } from 'react';

export type IconProps = Omit<SVGProps<SVGSVGElement>, 'children'>;

/**
 * Makes a drawing of `icons.tsx`: 20 px unless a class says otherwise (`size-4`), in the colour of its text.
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
