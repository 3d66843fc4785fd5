import type { ButtonHTMLAttributes } from 'react';

/** Selects one slide of a carousel. Wider while it is `aria-current` or `aria-pressed`. */
export function CarouselDot(button: Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'className' | 'children'>) {
  return (
    <button
      type="button"
      {...button}
      className="grid size-6 place-items-center -outline-offset-2 before:h-1 before:w-2 before:rounded-full before:bg-white/45 before:transition-[width,background-color] hover:before:bg-white aria-current:before:w-5 aria-current:before:bg-white aria-pressed:before:w-5 aria-pressed:before:bg-white"
    />
  );
}
