import { type MouseEvent, useMemo } from 'react';
import { classes } from '../classes.ts';
import { sanitizeHtml } from './sanitize-html.ts';

interface SafeHtmlProps {
  html: string;
  /** Receives the raw `href` of a clicked link. The page itself never navigates. */
  onOpenLink: (address: string) => void;
  className?: string;
}

/** Sanitised HTML in a box that clips it: `<SafeHtml html={text} onOpenLink={openHttpLink} />` */
export function SafeHtml({ html, onOpenLink, className }: SafeHtmlProps) {
  const content = useMemo(() => ({ __html: sanitizeHtml(html) }), [html]);
  const followLink = (event: MouseEvent) => {
    // SVG and MathML elements can be links too.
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
