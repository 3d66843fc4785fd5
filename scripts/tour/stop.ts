import type { World } from '../../standins/service/world.ts';

/** A text, label, title or placeholder in the uppermost layer; `in` is a selector that narrows the search. */
export type Target = string | RegExp | { name: string | RegExp; in: string };

export type Gesture = 'click' | 'rightClick' | 'doubleClick';

/** One thing that a person does. A bare target is clicked. */
export type Step =
  | Target
  | { rightClick: Target }
  | { doubleClick: Target }
  | { fill: Target; text: string }
  /** Clicks the target and picks this file. */
  | { upload: Target; file: string }
  | { sees: Target }
  /** Follows a link to this address. */
  | { go: string }
  /** Changes the service's state; may return the address of a link to follow. */
  | ((world: World) => string | undefined);

/** A screen, tab, menu or dialog of the main window. */
export interface Stop {
  name: string;
  /** From the enclosing stop; those at the top open from any page. */
  open: Step[];
  /** A stop above the page. Without `leave` it is closed by its close button, or else by Escape. */
  isLayer: boolean;
  /** A page or tab needs none: it is left by opening the next. */
  leave?: Step[];
  inside?: Stop[];
}

type Further = Pick<Stop, 'leave' | 'inside'>;

export const view = (name: string, open: Step[], further?: Further): Stop => ({
  name,
  open,
  isLayer: false,
  ...further,
});

export const layer = (name: string, open: Step[], further?: Further): Stop => ({
  name,
  open,
  isLayer: true,
  ...further,
});

/** `tabs({ roles: '角色权限' })`: views that open with one click each. */
export const tabs = (labels: Record<string, Target>): Stop[] =>
  Object.entries(labels).map(([name, label]) => view(name, [label]));
