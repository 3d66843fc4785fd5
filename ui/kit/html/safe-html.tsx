import { type MouseEvent, useLayoutEffect, useRef } from 'react';
import { classes } from '../classes.ts';
import { hideUntilLoaded } from '../display/large-pictures.ts';
import { sanitizedContent } from './sanitize-html.ts';

interface SafeHtmlProps {
  html: string;
  /** Receives the raw `href` of a clicked link. The page itself never navigates. */
  onOpenLink: (address: string) => void;
  className?: string;
}

/**
 * For every box with sanitised HTML. It clips its content. The fixed spacing is for long runs of full-width
 * punctuation, which beside a float would otherwise keep the browser busy for minutes.
 */
export const HTML_BOX = 'wrap-anywhere contain-paint select-text [text-spacing-trim:space-all]';

/** Sanitised HTML in a box that clips it: `<SafeHtml html={text} onOpenLink={openHttpLink} />` */
export function SafeHtml({ html, onOpenLink, className }: SafeHtmlProps) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const content = sanitizedContent(html);
    const images = content.querySelectorAll('img');
    for (const image of images) image.loading = 'lazy';
    box.current?.replaceChildren(content);
    hideUntilLoaded(images);
  }, [html]);
  const followLink = (event: MouseEvent) => {
    const link = (event.target as Element).closest('a');
    if (!link || event.button > 1) return;
    event.preventDefault();
    onOpenLink(link.getAttribute('href') ?? '');
  };
  return (
    <div ref={box} role="none" onClick={followLink} onAuxClick={followLink} className={classes(HTML_BOX, className)} />
  );
}
