import { useQuery } from '@tanstack/react-query';
import { ChevronDownIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import { isText } from '../../kit/record.ts';
import { normalizeCompanionGameName, SERVICE_GAMES } from '../../service/companion/service-games.ts';
import { officialGamesQuery } from '../../service/first-screen.ts';
import type { Game } from '../../service/game.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';

interface MoreGameCategoriesProps {
  /** The pane's game filter. */
  value: string;
  onChange: (game: string) => void;
}

const BUILT_IN = new Set(SERVICE_GAMES.map(({ name }) => normalizeCompanionGameName(name)));

const furtherGames = (games: Game[]) =>
  games.filter(
    ({ name }, index) =>
      isText(name) &&
      !BUILT_IN.has(normalizeCompanionGameName(name)) &&
      games.findIndex((other) => other.name === name) === index,
  );

/** The games of the service's catalogue that have no chip of their own. */
export function MoreGameCategories({ value, onChange }: MoreGameCategoriesProps) {
  const menu = usePopup();
  const selected = value !== '' && !SERVICE_GAMES.some(({ id }) => id === value);
  return (
    <>
      <button
        type="button"
        aria-haspopup="menu"
        aria-expanded={Boolean(menu.anchor)}
        title={selected ? `当前分类：${value}` : undefined}
        onClick={menu.toggle}
        onKeyDown={(event) => {
          if (!event.key.startsWith('Arrow') || menu.anchor) return;
          event.preventDefault();
          event.currentTarget.click();
        }}
        className={`inline-flex h-7.5 shrink-0 items-center gap-1 rounded-full pr-2.5 pl-3.5 text-note transition-colors ${selected ? 'bg-text font-medium text-window' : 'bg-raised text-muted hover:bg-hover hover:text-text'}`}
      >
        更多分类
        <ChevronDownIcon className="size-4" />
      </button>
      {menu.anchor && (
        <Menu
          aria-label="更多游戏分类"
          anchor={menu.anchor}
          onClose={menu.close}
          onKeyDown={({ key }) => key === 'Tab' && menu.close()}
          width={220}
          className="max-h-90"
        >
          <Games value={value} onChange={onChange} />
        </Menu>
      )}
    </>
  );
}

const focusChecked = (list: HTMLElement | null) =>
  void list?.querySelector<HTMLElement>('[aria-checked=true]')?.focus();

function Games({ value, onChange }: MoreGameCategoriesProps) {
  const { data, isError, refetch } = useQuery({ ...officialGamesQuery, meta: { silent: true } });
  if (!data && isError) {
    return (
      <MenuItem keepOpen onSelect={() => void refetch()}>
        加载失败，点击重试
      </MenuItem>
    );
  }
  const games = furtherGames(data ?? []);
  if (games.length === 0) {
    return <p className="px-2.5 py-2 text-note text-muted">{data ? '暂无更多分类' : '正在加载更多分类…'}</p>;
  }
  return (
    <div ref={focusChecked}>
      {games.map(({ name, icon_url }) => (
        <MenuItem
          key={name}
          mark="radio"
          checked={name === value}
          onSelect={() => onChange(name)}
          icon={
            <Picture
              src={icon_url && avatarUrl(icon_url)}
              fallback={<span className="w-5 text-center text-muted">▦</span>}
              className="size-5 rounded-[4px] object-cover"
            />
          }
        >
          {name}
        </MenuItem>
      ))}
    </div>
  );
}
