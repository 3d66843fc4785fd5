/** Classes whose prefix doesn't identify the CSS property that they set. First match wins. */
const KINDS: [pattern: RegExp, kind: string][] = [
  [/^(static|relative|absolute|fixed|sticky)$/, 'position'],
  [/^(hidden|contents|inline|(inline-)?(block|flex|grid))$/, 'display'],
  [/^flex-(row|col)/, 'direction'],
  [/^flex-(no)?wrap/, 'wrap'],
  [/^text-(hero|title|lead|body|note|hint|\[\d)/, 'font-size'],
  [/^text-(left|center|right)$/, 'text-align'],
  [/^text-(wrap|nowrap|balance|ellipsis)$/, 'text-wrap'],
  [/^font-(normal|medium|semibold|bold)$/, 'font-weight'],
  [/^bg-(none|linear|radial|\[(linear|radial|url))/, 'bg-image'],
  [/^outline(-\d|-none|-\[\d|$)/, 'outline-width'],
  [/^rounded-(s|m|l|full|none|\[.*)$/, 'rounded'],
];

/** All other classes are grouped by their prefix: `max-h` for `max-h-none`. */
const PREFIX =
  /^-?((?:min|max)-[wh]|(?:gap|overflow)-[xy]|bg-size|outline-offset|size|[wh]|[pm][xytrbl]?|gap|overflow|bg|text|outline|shadow|opacity|z|items|justify|shrink|grow|cursor|transition|duration|whitespace|leading|animate)(?:-|$)/;

/** The longhands that each shorthand overrides. The reverse needs no rule: longhands come later in the style sheet. */
const SHORTHANDS: Record<string, RegExp> = {
  size: /^[wh]$/,
  p: /^p[xytrbl]$/,
  px: /^p[lr]$/,
  py: /^p[tb]$/,
  gap: /^gap-/,
  overflow: /^overflow-/,
};

/** Every button parses its classes at each render, and the application has only so many class names. */
const parsed = new Map<string, { variants: string; kind: string }>();

function parse(name: string) {
  const known = parsed.get(name);
  if (known) return known;
  const [, variants = '', utility = ''] = /^((?:(?:[^:[]|\[[^\]]*\])*:)*)(.*)$/.exec(name) ?? [];
  const kind = KINDS.find(([pattern]) => pattern.test(utility))?.[1] ?? PREFIX.exec(utility)?.[1] ?? utility;
  parsed.set(name, { variants, kind });
  return { variants, kind };
}

/**
 * Merges a component's classes with the caller's. Where both set one property, the component's class is dropped, since
 * otherwise the style sheet's order would decide. `className={classes('size-8 rounded-s', className)}`
 */
export function classes(own: string, given?: string): string {
  if (!given) return own;
  const winners = given.split(' ').map(parse);
  const kept = own.split(' ').filter((name) => {
    const { variants, kind } = parse(name);
    return !winners.some((it) => it.variants === variants && (it.kind === kind || SHORTHANDS[it.kind]?.test(kind)));
  });
  return [...kept, given].join(' ');
}
