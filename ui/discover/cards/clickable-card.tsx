import { type ComponentProps, type ReactNode, useState } from 'react';

interface ClickableCardProps extends Omit<ComponentProps<'article'>, 'children'> {
  onClick: () => void;
  /**
   * Must include a button without a handler: its click bubbles to the card, which makes the card keyboard-accessible.
   */
  children: (hovered: boolean) => ReactNode;
}

/** A card that is clickable anywhere. It isn't a button itself, since it contains other controls. */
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
