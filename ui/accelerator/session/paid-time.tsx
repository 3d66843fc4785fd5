import { type QueryKey, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { ChevronRightIcon, QuestionIcon, TicketIcon } from '../../kit/display/icons.ts';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { Tooltip } from '../../kit/layers/tooltip.tsx';
import { useStore } from '../../kit/store.ts';
import { EnergySupplyOverlay } from '../../screens.ts';
import { getApiAcceleratorRemainQueryKey } from '../../service/operations/accelerator.ts';
import { useClientOperationsConfig } from '../../service/runtime-config.ts';
import { CdkRedeemModal } from '../cdk/cdk-redeem-modal.tsx';
import type { AcceleratorSession } from './accelerator-session.ts';
import { remainingText } from './remaining-time.ts';

function RemainingDuration({ session }: { session: AcceleratorSession }) {
  const text = useStore(session.time.remaining, remainingText);
  const [, hours, minutes] = /^(\d+)小时(\d+)分钟$/.exec(text) ?? [];
  const unit = 'mx-0.5 text-hint font-normal text-muted';
  return (
    <div
      role="timer"
      aria-label={`剩余时长 ${text}`}
      className="flex h-8 items-center gap-2.5 rounded-full bg-window/75 pr-2.5 pl-3.5 text-note text-muted"
    >
      剩余时长
      <span className="h-3 w-px bg-white/15" />
      <span className="text-lead font-semibold text-text tabular-nums">
        {hours ? (
          <>
            {hours}
            <span className={unit}>小时</span>
            {minutes}
            <span className={unit}>分钟</span>
          </>
        ) : (
          text
        )}
      </span>
      <Tooltip label="可用能量值兑换时长">
        <QuestionIcon className="-ml-1 size-4" />
      </Tooltip>
    </div>
  );
}

function NoDurationDialog({ session, onGetTime }: { session: AcceleratorSession; onGetTime: () => void }) {
  return (
    <ConfirmDialog
      open={useStore(session, (state) => state.noTimeDialog)}
      onClose={session.closeNoTimeDialog}
      onConfirm={() => {
        session.closeNoTimeDialog();
        onGetTime();
      }}
      title="暂无加速器时长"
      content="您可以通过日常任务获得能量值，到能量补给站进行兑换！"
      confirmText="去能量补给站"
      confirmVariant="primary"
      cancelText="知道了"
      closeOnOverlay
      dialogClassName="w-105"
    />
  );
}

/** The remaining time, with the buttons to get more. */
export function PaidTime({ session }: { session: AcceleratorSession }) {
  const cdkOffered = useClientOperationsConfig().isEnabled('accelerator_cdk_redeem');
  const [shown, setShown] = useState<'station' | 'cdk'>();
  if (shown === 'cdk' && !cdkOffered) setShown(undefined);
  const close = () => setShown(undefined);

  // The session holds the value. This query only refreshes it on invalidation, as by the rail's energy station.
  useQuery({
    queryKey: getApiAcceleratorRemainQueryKey() as QueryKey,
    queryFn: async () => (await session.refreshRemaining()) ?? null,
    initialData: null,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  });

  return (
    <div className="flex items-center gap-2">
      <RemainingDuration session={session} />
      <Button size="s" round onClick={() => setShown('station')} className="h-8 bg-window/75 pr-2 text-accent">
        获取时长
        <ChevronRightIcon />
      </Button>
      {cdkOffered && (
        <Button size="s" round onClick={() => setShown('cdk')} className="h-8 bg-window/75">
          <TicketIcon />
          兑换 CDK
        </Button>
      )}
      <NoDurationDialog session={session} onGetTime={() => setShown('station')} />
      <EnergySupplyOverlay open={shown === 'station'} onClose={close} />
      <CdkRedeemModal
        open={shown === 'cdk'}
        onClose={() => {
          close();
          void session.refreshRemaining();
        }}
      />
    </div>
  );
}
