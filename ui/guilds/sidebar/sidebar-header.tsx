import { ChevronDownIcon } from '../../kit/display/icons.ts';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { getServerLevelTier } from '../../service/guild/server-level.ts';
import { Shine } from '../../service/guild/shine.tsx';
import { copyText } from '../../service/window/copy-text.ts';

interface SidebarHeaderProps {
  /** Nothing until the guild has arrived, like its level. */
  guildName?: string;
  displayGuildId?: string;
  guildLevel?: number;
  onOpenServerLevel: () => void;
  menuOpen: boolean;
  onToggleMenu: (button: Element) => void;
}

const badge = 'relative inline-flex h-5 items-center overflow-hidden rounded-full px-2 text-[11px] font-medium';

/** The guild's name with the button of its menu, its short number and its level. */
export function SidebarHeader({ guildName, displayGuildId, guildLevel, menuOpen, ...on }: SidebarHeaderProps) {
  const { level } = getServerLevelTier(guildLevel);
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
        {displayGuildId && (
          <Tooltip label="点击复制服务器ID">
            <button
              type="button"
              onClick={() => copyText(displayGuildId, '已复制服务器 ID')}
              className={`${badge} ${isVanityId(displayGuildId) ? 'bg-accent-soft text-accent' : 'bg-hover text-muted hover:text-text'}`}
            >
              ID:{displayGuildId}
              {isVanityId(displayGuildId) && <Shine strength={[0.12, 0.06]} />}
            </button>
          </Tooltip>
        )}
        <Tooltip label="当前服务器等级详情">
          <button
            type="button"
            data-level={level}
            onClick={on.onOpenServerLevel}
            className={`${badge} bg-hover text-muted data-[level='1']:text-success data-[level='2']:text-success data-[level='3']:text-accent data-[level='4']:text-accent data-[level='5']:text-warning data-[level='6']:bg-warning data-[level='6']:text-window`}
          >
            Lv.{level}
          </button>
        </Tooltip>
      </div>
    </header>
  );
}

/** A short number is something to show. */
const isVanityId = (id: string) => /^\d{1,6}$/.test(id);
