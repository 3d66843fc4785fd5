/*
 * Lets the user pick a variant and a quantity of one item and pay for it with energy. The chosen
 * option and quantity are local state; price, limit and total are derived from them on each
 * render. `purchaseObstacle` combines them with the balance, the shop's switch and a running
 * purchase into one reason, which both disables the buy button and labels it. `buy` receives
 * `onClose` along with the order.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button } from '../../kit/controls/button.tsx';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CheckIcon, MinusIcon, PlusIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { energyAccountQuery } from '../../service/points/energy.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { EnergyIcon } from '../energy-icon.tsx';
import { maxQuantityOf, purchaseObstacle } from './purchase.ts';
import { priceText, type ShopItemView, type ShopSpecOption } from './shop-item.ts';
import { usePurchase } from './shop-queries.ts';

/**
 * The state below is initialised from `item` only at mount, so showing another item needs a new
 * mount, which the dialog provides on each opening.
 */
export function ExchangePurchasePanel({ item, onClose }: { item: ShopItemView; onClose: () => void }) {
  const shopOpen = useClientOperationsConfig().isEnabled('shop_exchange');
  const account = useQuery(energyAccountQuery);
  const { buy, running, doubt } = usePurchase();
  // `settled` only drives the button's busy look. What blocks a second purchase is `running`,
  // through the obstacle.
  const settled = useSettled(running);
  // The type of `specs` guarantees a first variant, so `option` is defined from the start.
  const [option, setOption] = useState(item.specs[0]);
  const [quantity, setQuantity] = useState(1);

  // `undefined` while loading, which blocks buying and shows `--`. If the account fails to load or
  // has no balance, 0 is used, so anything with a price counts as too expensive.
  const balance = account.isPending ? undefined : (account.data?.data?.balance?.balance ?? 0);
  const total = option.pointsCost * quantity;
  const obstacle = purchaseObstacle({ option, quantity, shopOpen, balance, running });
  // Lowers the quantity to what the new variant allows: 5 becomes 3 if only 3 are in stock, and
  // stays 3 after switching back. A sold-out variant still allows 1 here; the obstacle is what
  // prevents its purchase.
  const choose = (chosen: ShopSpecOption) => {
    setOption(chosen);
    setQuantity(Math.min(quantity, maxQuantityOf(chosen)));
  };

  // The active chip is found by object identity, which works because `option` is taken from
  // `item.specs` itself. The order carries `redeemSpecId` rather than `id`, since `id` may be a
  // made-up key.
  return (
    <div className="relative flex w-99 shrink-0 flex-col p-7">
      <CloseButton onClick={onClose} className="absolute top-4 right-4" />
      <h3 className="text-lead font-semibold">选择规格</h3>
      <div className="-mx-1 mt-3 flex flex-wrap gap-2 overflow-y-auto p-1">
        {item.specs.map((spec) => (
          <SpecChip key={spec.id} label={spec.label} active={spec === option} onClick={() => choose(spec)} />
        ))}
      </div>
      <dl className="my-5 divide-y divide-line rounded-m bg-panel px-4">
        <Line name="单价">
          <EnergyIcon kind="energy-coin" />
          <b className="tabular-nums">{priceText(option.pointsCost, option.duration)}</b>
          {option.unit}
        </Line>
        <Line name="购买数量">
          <QuantityStepper value={quantity} max={maxQuantityOf(option)} onChange={setQuantity} />
        </Line>
        <Line name="物品清单">
          <span className="truncate">{`${item.name} ${option.label}×${quantity}`}</span>
        </Line>
      </dl>
      <div className="mt-auto flex items-center gap-1">
        <h3 className="grow text-lead font-semibold">能量支付</h3>
        <span className="text-muted">应付:</span>
        <EnergyIcon kind="energy-coin" size={18} />
        <b className="text-title text-accent tabular-nums">{total}</b>
        <span className="text-muted">能量</span>
      </div>
      <p className="mt-1 flex items-center justify-end gap-1 text-note text-faint tabular-nums">
        余额:
        <EnergyIcon kind="energy-coin" size={14} />
        {balance ?? '--'}
      </p>
      <MessageLine className="mt-3">{doubt}</MessageLine>
      <Button
        size="l"
        look={obstacle ? 'plain' : 'primary'}
        busy={!settled}
        disabled={obstacle !== undefined}
        ignoreDoubleClick
        onClick={() => buy({ item_id: item.id, quantity, spec_id: option.redeemSpecId }, onClose)}
        className="mt-5 disabled:opacity-70"
      >
        {obstacle ?? (
          <>
            <EnergyIcon kind="energy-coin" size={20} />
            {total} 购买
          </>
        )}
      </Button>
    </div>
  );
}

/**
 * `min-w-0` lets the value become narrower than its content; without it a long item name would
 * overflow the row instead of being truncated.
 */
function Line({ name, children }: { name: string; children: ReactNode }) {
  return (
    <div className="flex h-13 items-center justify-between gap-4">
      <dt className="shrink-0 text-muted">{name}</dt>
      <dd className="flex min-w-0 items-center gap-1">{children}</dd>
    </div>
  );
}

/**
 * `aria-pressed` both announces the choice and drives the highlighted style, so the two can't
 * disagree.
 */
function SpecChip({ label, active, onClick }: { label: string; active: boolean; onClick: () => void }) {
  return (
    <button
      type="button"
      aria-pressed={active}
      onClick={onClick}
      className="relative h-10 max-w-full min-w-27 truncate rounded-s border border-transparent bg-raised px-4 transition-colors hover:bg-hover aria-pressed:border-accent aria-pressed:bg-accent-soft aria-pressed:text-accent"
    >
      {label}
      {active && (
        <CheckIcon
          strokeWidth={3.5}
          className="absolute right-0 bottom-0 size-3.5 rounded-tl-s bg-accent p-0.5 text-on-accent"
        />
      )}
    </button>
  );
}

/**
 * Holds no state: it reports the next value and the panel stores it. Each step is 1 and the
 * buttons stop at 1 and `max`, so a value within the range stays there. With a `max` of 1 both are
 * disabled.
 */
function QuantityStepper({ value, max, onChange }: { value: number; max: number; onChange: (value: number) => void }) {
  // `as const` keeps the literal types, which the button's props need when this object is spread.
  const step = { look: 'filled', size: 's', tip: false } as const;
  return (
    <>
      <IconButton {...step} label="减少数量" disabled={value <= 1} onClick={() => onChange(value - 1)}>
        <MinusIcon />
      </IconButton>
      <output className="w-8 text-center tabular-nums">{value}</output>
      <IconButton {...step} label="增加数量" disabled={value >= max} onClick={() => onChange(value + 1)}>
        <PlusIcon />
      </IconButton>
    </>
  );
}
