/*
 * Draws one backpack entry as a list item with its picture, name, variant line, expiry and a
 * single button that equips or unequips it. The card holds no state: the parent tells it whether
 * an action is pending, and a click hands the whole item back through onAction. The helpers of
 * backpack-item.ts supply the picture and the texts.
 */
import { Button } from '../../kit/controls/button.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import type { BackpackItem } from '../../service/points/backpack.ts';
import { DEFAULT_ITEM_IMAGE } from '../images.ts';
import { formatBackpackExpiry, pictureOf, subLineOf } from './backpack-item.ts';

interface BackpackItemCardProps {
  item: BackpackItem;
  pending: boolean;
  onAction: (item: BackpackItem) => void;
}

export function BackpackItemCard({ item, pending, onAction }: BackpackItemCardProps) {
  // A missing flag means the item can't be equipped, and a missing count means one, which shows no
  // badge.
  const { is_equippable: equippable = false, stack_count: count = 1 } = item;
  // An item in use can be taken off even if it is not equippable, so this flag decides the label
  // first and also keeps the button enabled.
  const inUse = Boolean(item.equipped_at);
  const idleLabel = equippable ? '使用' : '不可使用';
  const label = inUse ? '取消使用' : idleLabel;
  return (
    <li
      className={`flex flex-col items-center rounded-l bg-page p-5 ${inUse ? 'inset-ring inset-ring-accent/50' : ''}`}
    >
      <div className="relative">
        <Picture
          src={pictureOf(item)}
          fallback={DEFAULT_ITEM_IMAGE}
          className="size-31 rounded-full bg-window object-contain p-2"
        />
        {!equippable && count > 1 && (
          <span className="absolute right-0 bottom-1 rounded-full bg-text px-2 text-hint font-semibold text-window">
            x{count}
          </span>
        )}
      </div>
      <h3 className="mt-4 max-w-full truncate text-lead font-medium">{item.item_name || '未命名物品'}</h3>
      <p className="max-w-full truncate text-note text-muted">{subLineOf(item)}</p>
      <p className="mt-1 max-w-full truncate text-hint text-faint">到期时间：{formatBackpackExpiry(item.expire_at)}</p>
      <Button
        look={equippable && !inUse ? 'primary' : 'plain'}
        disabled={pending || !(inUse || equippable)}
        ignoreDoubleClick
        onClick={() => onAction(item)}
        className="mt-4 w-full"
      >
        {pending ? '处理中' : label}
      </Button>
    </li>
  );
}
