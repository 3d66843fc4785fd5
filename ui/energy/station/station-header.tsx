/*
 * Draws the station's top bar with the balance, merit level, today's earnings and the buttons for
 * its dialogs. One account query feeds all three figures. One `dialog` state picks the open modal,
 * so the ledger and the code redemption cannot be open together. The background's opacity is left
 * to the parent, which reaches it through `groundRef`.
 */
import { useQuery } from '@tanstack/react-query';
import { type Ref, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { TicketIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { onDemand } from '../../kit/on-demand.tsx';
import { CdkRedeemModal } from '../../screens.ts';
import { MeritLevelBadge } from '../../service/guild/levels/merit-level-badge.tsx';
import { formatEnergyNumber, getEnergyBattleProgress } from '../../service/points/battle-progress.ts';
import { energyAccountQuery } from '../../service/points/energy.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { stationImage } from '../images.ts';
import { BalancePill, PILL } from './balance-pill.tsx';

/**
 * The dynamic import makes the ledger a separate chunk, which is not part of the station's own
 * code.
 */
const EnergyDetailModal = onDemand(async () => (await import('../ledger/energy-detail-modal.tsx')).EnergyDetailModal);

const BUTTON = 'bg-white/10 text-hint';

interface StationHeaderProps {
  open: boolean;
  onClose: () => void;
  /** The station sets this element's opacity as its body scrolls. */
  groundRef: Ref<HTMLDivElement>;
}

export function StationHeader({ open, onClose, groundRef }: StationHeaderProps) {
  // This is the account record, which has a `balance` field of its own. It is undefined until the
  // first response. Disabling the query on close stops fetching but keeps the cached data, so the
  // figures remain during the exit animation.
  const account = useQuery({ ...energyAccountQuery, enabled: open }).data?.data?.balance;
  // The level follows the total earned and not the balance.
  const level = getEnergyBattleProgress(account?.total_earned, account?.battle_levels);
  const offersCdk = useClientOperationsConfig().isEnabled('accelerator_cdk_redeem');
  const [dialog, setDialog] = useState<'ledger' | 'cdk'>();
  // Closes the dialogs with the station, and the redemption dialog also when its feature is
  // switched off. Setting state during render makes React render again at once, before the
  // outdated dialog is painted; the `dialog` check ends the repetition, since it is undefined the
  // second time.
  if (dialog && (!open || (dialog === 'cdk' && !offersCdk))) setDialog(undefined);
  const closeDialog = () => setDialog(undefined);

  // The header is a drag area for the window. The group of controls must opt out with `no-drag`,
  // or pressing a button would drag the window instead.
  return (
    <header className="absolute inset-x-0 top-0 z-1 h-12 [app-region:drag]">
      <div ref={groundRef} className="absolute inset-0 bg-[rgb(12,12,12)] opacity-0 will-change-[opacity]" />
      <div className="relative mx-auto flex h-full max-w-310 items-center justify-between px-5">
        <Picture src={stationImage('logo.svg')} alt="ZOVO" loading="eager" className="h-6.5" />
        <div className="flex items-center gap-2 [app-region:no-drag]">
          <BalancePill open={open} balance={account?.balance} />
          <MeritLevelBadge
            size="header"
            levelName={level.levelName}
            detail={
              level.isMaxLevel ? '已满级' : `距 ${level.nextLevelName} 还差 ${formatEnergyNumber(level.remaining)}`
            }
          />
          <p className={PILL}>
            今日已获得：<b className="text-note text-text tabular-nums">{formatEnergyNumber(account?.today_earned)}</b>
          </p>
          <Button size="s" round onClick={() => setDialog('ledger')} className={BUTTON}>
            <Picture src={stationImage('icon-energy-detail.svg')} loading="eager" className="size-4" />
            能量明细
          </Button>
          {offersCdk && (
            <Button size="s" round onClick={() => setDialog('cdk')} className={BUTTON}>
              <TicketIcon />
              兑换 CDK
            </Button>
          )}
          <IconButton label="关闭" tip={false} round onClick={onClose} className="ml-1">
            <Picture src={stationImage('icon-close.svg')} alt="关闭" loading="eager" className="size-5" />
          </IconButton>
        </div>
      </div>
      <EnergyDetailModal open={dialog === 'ledger'} onClose={closeDialog} />
      <CdkRedeemModal open={dialog === 'cdk'} onClose={closeDialog} />
    </header>
  );
}
