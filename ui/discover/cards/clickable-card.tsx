import { type ComponentProps, type ReactNode, useState } from 'react';

interface ClickableCardProps extends Omit<ComponentProps<'article'>, 'children'> {
  onClick: () => void;
  /** They include a button without an action of its own: its click reaches the card, which so works by keyboard. */
  children: (hovered: boolean) => ReactNode;
}

/** A card that is clicked anywhere. It isn't a button itself, since it holds other controls. */
export function ClickableCard({ className, children, ...card }: ClickableCardProps) {
  const [hovered, setHovered] = useState(false);
  return (
    <article
      {...card}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
      className={`group relative isolate cursor-pointer overflow-hidden rounded-m bg-raised ${className}`}
    >
      {children(hovered)}
    </article>
  );
}
