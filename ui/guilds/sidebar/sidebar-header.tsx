/*
 * Draws the top of the sidebar from props alone. Whether the menu is open is decided by the
 * parent, which gets the pressed button to anchor the menu to.
 */
import { ChevronDownIcon } from '../../kit/display/icons.ts';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { ServerIdChip, ServerLevelChip } from '../../service/guild/guild-chips.tsx';

interface SidebarHeaderProps {
  /** Undefined until the guild has loaded, like `guildLevel`. */
  guildName?: string;
  /**
   * Without it the chip for the number is left out, while the level chip remains.
   */
  displayGuildId?: string;
  guildLevel?: number;
  onOpenServerLevel: () => void;
  /**
   * Drives `aria-expanded`, which also styles the button as pressed while the menu is open.
   */
  menuOpen: boolean;
  onToggleMenu: (button: Element) => void;
}

/** The guild's name with the button of its menu, its short number and its level. */
export function SidebarHeader({ guildName, displayGuildId, guildLevel, menuOpen, ...on }: SidebarHeaderProps) {
  // Until the guild's name is defined, a dash takes its place and the chips are `invisible`. They
  // keep their space that way, so the list below does not jump when the guild loads.
  return (
    <header className="shrink-0 border-line border-b pb-3">
      <div className="flex h-12 items-center gap-1 pr-2 pl-4">
        <h2 className="min-w-0 grow truncate text-lead font-semibold">{guildName ?? '-'}</h2>
        <button
          type="button"
          aria-label="打开服务器菜单"
          aria-haspopup="menu"
          aria-expanded={menuOpen}
          onClick={({ currentTarget }) => on.onToggleMenu(currentTarget)}
          className="grid size-8 shrink-0 place-items-center rounded-s text-muted transition-colors hover:bg-hover hover:text-text aria-expanded:bg-hover aria-expanded:text-text"
        >
          <ChevronDownIcon className="size-4" />
        </button>
      </div>
      <div className={`flex gap-1.5 px-4 ${guildName === undefined ? 'invisible' : ''}`}>
        {displayGuildId && <ServerIdChip sid={displayGuildId} />}
        <Tooltip label="当前服务器等级详情">
          <ServerLevelChip guildLevel={guildLevel} onClick={on.onOpenServerLevel} />
        </Tooltip>
      </div>
    </header>
  );
}
