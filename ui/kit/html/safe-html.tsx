import { type MouseEvent, useMemo } from 'react';
import { classes } from '../classes.ts';
import { sanitizeHtml } from './sanitize-html.ts';

export interface SafeHtmlProps {
  html: string;
  /** Receives the address of an activated link as it is written. The page itself never follows one. */
  onOpenLink: (address: string) => void;
  className?: string;
}

/** HTML from outside, in a box that it can't paint beyond: `<SafeHtml html={text} onOpenLink={openHttpLink} />` */
export function SafeHtml({ html, onOpenLink, className }: SafeHtmlProps) {
  const content = useMemo(() => ({ __html: sanitizeHtml(html) }), [html]);
  const followLink = (event: MouseEvent) => {
    // Drawings and formulas have links too.
    const link = (event.target as Element).closest('a, [*|href]');
    if (!link || event.button > 1) return;
    event.preventDefault();
    onOpenLink(link.getAttribute('href') ?? link.getAttribute('xlink:href') ?? '');
  };
  return (
    <div
      role="none"
      onClick={followLink}
      onAuxClick={followLink}
      className={classes('wrap-anywhere contain-paint select-text', className)}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised above.
      dangerouslySetInnerHTML={content}
    />
  );
}
