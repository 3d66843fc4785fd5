/** Where the rail leads; the layout covers the page area until the window is there. */
export interface ContentTransitionTarget {
  kind: 'discover' | 'accelerator' | 'guild';
  /** For "guild". */
  guildId?: string;
}

export interface GuildRailProps {
  /** Called just before the rail asks the router to go there. */
  onContentTransitionStart: (target: ContentTransitionTarget) => void;
  /** Called with the same target when that navigation didn't take place. */
  onContentTransitionEnd: (target: ContentTransitionTarget) => void;
}

export function GuildRail(_: GuildRailProps) {
  return <nav className="w-15 shrink-0 bg-rail" />;
}
