import type { ButtonHTMLAttributes, ReactNode, Ref } from 'react';
import { Tooltip } from '../../kit/layers/tooltip.tsx';

const looks = {
  /** An icon on a background tile. */
  tile: 'bg-raised group-enabled:group-hover:bg-hover',
  /** A picture that fills the entry. */
  picture: 'overflow-hidden bg-raised',
  /** The icon alone. */
  bare: 'group-enabled:group-hover:bg-raised',
};

interface RailEntryProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** The accessible name, also shown as a tooltip. */
  label: string;
  children: ReactNode;
  look?: keyof typeof looks;
  /** Marks the current page. */
  selected?: boolean;
  /** The entry's feature is running. */
  lit?: boolean;
  /** Badges drawn over the icon's corners. */
  marks?: ReactNode;
  ref?: Ref<HTMLButtonElement>;
}

/** One icon of the rail. Its click area spans the rail's full width, up to the window's edge. */
export function RailEntry({
  label,
  children,
  look = 'tile',
  selected,
  lit,
  marks,
  className = '',
  ...button
}: RailEntryProps) {
  return (
    <Tooltip label={label} side="right">
      <button
        type="button"
        aria-label={label}
        aria-current={selected || undefined}
        {...button}
        className={`group relative grid h-12.5 w-15 shrink-0 place-items-center outline-none ${className}`}
      >
        {selected && <span className="absolute left-0 h-5.5 w-0.75 rounded-r-full bg-accent" />}
        <span className="relative size-10">
          <span
            className={`grid size-full place-items-center rounded-m text-text outline-accent outline-offset-2 transition group-focus-visible:outline-2 ${looks[look]} ${selected || lit ? 'outline-2' : ''}`}
          >
            {children}
          </span>
          {marks}
        </span>
      </button>
    </Tooltip>
  );
}

export const RailLine = () => <hr className="mx-auto my-1.25 w-7 shrink-0 border-line" />;
