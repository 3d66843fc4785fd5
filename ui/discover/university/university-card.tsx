/*
 * Shows one school as a single large button that hands the school back to its parent when pressed.
 * Whether the school is open decides both if the button works and how it looks, while `joining`
 * blocks further presses until the parent's request ends.
 */
import { memo } from 'react';
import { ChevronRightIcon } from '../../kit/display/icons.ts';
import { FadeInImage } from './fade-in-image.tsx';
import { isOpen, type University } from './university.ts';

/**
 * Set as an inline style, so the card's height is the same however long the school's name and
 * description are.
 */
export const UNIVERSITY_CARD_HEIGHT = 331;

interface UniversityCardProps {
  university: University;
  joining: boolean;
  onClick: (university: University) => void;
}

/**
 * `memo` helps only if the parent passes the same `onClick` function each time, which is why the
 * card gives the school as an argument instead of needing a closure for each card.
 */
export const UniversityCard = memo(({ university, joining, onClick }: UniversityCardProps) => {
  // A closed school stays visible but grey, and its tooltip says why it can't be pressed. Where
  // `undefined` is passed for `title` or `aria-busy`, React leaves the attribute out.
  const open = isOpen(university);
  return (
    <button
      type="button"
      disabled={!open || joining}
      aria-busy={joining || undefined}
      title={open ? undefined : '该高校服务器暂未开通'}
      onClick={() => onClick(university)}
      style={{ height: UNIVERSITY_CARD_HEIGHT }}
      className={`group flex min-w-0 flex-col items-stretch overflow-hidden rounded-m bg-raised text-left aria-busy:cursor-wait aria-busy:opacity-60 ${open ? '' : 'opacity-60 grayscale'}`}
    >
      <FadeInImage src={university.cover} className="h-40" imageClassName={open ? 'group-hover:scale-104' : ''} />
      <span className="flex grow flex-col px-4 pb-4">
        <FadeInImage src={university.logo} className="relative -mt-7 size-13.5 rounded-m ring-3 ring-raised" />
        <span className="mt-2.5 flex items-baseline gap-2">
          <span className="grow truncate text-lead font-semibold">{university.name}</span>
          <span className="max-w-20 shrink-0 truncate text-hint text-faint">{university.city}</span>
        </span>
        <span className="mt-1 line-clamp-2 text-hint wrap-anywhere text-faint">{university.description}</span>
        <span
          className={`mt-auto flex h-9 items-center justify-center gap-0.5 rounded-s bg-hover text-note font-medium transition-colors ${open ? 'group-hover:bg-accent group-hover:text-on-accent' : ''}`}
        >
          {open ? '加入高校服务器' : '暂未开通'}
          {open && <ChevronRightIcon className="size-4" />}
        </span>
      </span>
    </button>
  );
});
