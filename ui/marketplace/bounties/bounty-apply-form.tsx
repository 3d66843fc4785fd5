/*
 * Lets a player check a bounty's terms, write a message to its publisher and apply. The message
 * lives in local state, and one shared action supplies the busy state and the error line around
 * the submit. Once `onApply` resolves, a success screen replaces the form for good, and `onClose`
 * is offered from there.
 */
import { useState } from 'react';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { money } from '../../service/companion/companion.ts';
import { ActionButton, useAction } from '../parts/action.tsx';
import { Facts } from '../parts/facts.tsx';
import { BOUNTY_GAME_ICON, type BountyTask, bountyGame } from './bounty.ts';
import { SuccessScreen } from './forms/success-screen.tsx';
import { Panel, Requirements, Reward } from './panels/panel.tsx';

interface BountyApplyFormProps {
  task: BountyTask;
  /**
   * Must reject when the application fails, since a resolved promise is taken as success.
   */
  onApply: (message: string) => Promise<void>;
  onClose: () => void;
}

export function BountyApplyForm({ task, onApply, onClose }: BountyApplyFormProps) {
  // The prefilled text lets the viewer apply at once; clearing it to blanks disables the button.
  const [message, setMessage] = useState('我熟悉这个游戏和当前版本，可以按约定时间开黑。');
  const [applied, setApplied] = useState(false);
  // Shared by the text area, the error line and the button, so the message can't be edited while
  // it is being sent.
  const action = useAction();
  const game = bountyGame(task.game);
  // `amount` is in yuan but `platform_fee` in hundredths, so the subtraction is done in
  // hundredths. Rounding removes floating-point residue: 19.99 * 100 gives 1998.9999999999998,
  // which becomes 1999, and a fee of 100 leaves 1899 for `money`.
  const payout = money(Math.round(task.amount * 100) - task.platform_fee);
  const apply = async () => {
    // A rejection skips `setApplied` and passes on to the button's `onRun`, so the form stays open
    // with its text intact.
    await onApply(message.trim());
    setApplied(true);
  };

  // This return comes after all the hooks, because React needs them called in the same order on
  // each render.
  if (applied) {
    return (
      <SuccessScreen
        eyebrow="APPLICATION SENT"
        title="报名信息已提交"
        text="发起人确认后，你会在消息中心收到通知。"
        summary={[game.name, task.type, `¥${task.amount} 任务赏金`]}
        onClose={onClose}
      />
    );
  }
  return (
    <div className="grid grid-cols-[1fr_272px] gap-3">
      <header className="col-span-2 mb-2 flex items-center justify-between gap-4">
        <div>
          <p className="text-hint font-semibold tracking-wider text-faint">JOIN TASK · 报名确认</p>
          <h3 className="text-title font-semibold">确认报名，和队友一起开黑</h3>
          <p className="text-note text-muted">提交前检查任务要求，并留下你的自我介绍。</p>
        </div>
        <Tag tone="success" className="h-6 px-2 text-hint">
          ◈ 平台担保
        </Tag>
      </header>
      <div className="grid min-w-0 grid-cols-1 content-start gap-4 rounded-m bg-raised p-4">
        <div className="flex items-center gap-3">
          <Picture src={game.icon} fallback={BOUNTY_GAME_ICON} className="size-12 shrink-0 rounded-m object-cover" />
          <div className="min-w-0 grow">
            <h4 className="text-lead font-semibold wrap-anywhere">{task.title}</h4>
            <p className="truncate text-note text-muted">
              {game.name} · {task.region}
            </p>
          </div>
          <Reward yuan={task.amount} />
        </div>
        <Requirements
          rows={[
            ['目标段位', task.target],
            ['服务时间', task.time],
            ['预计时长', task.duration],
            ['服务类型', task.type],
          ]}
        />
        <TextArea
          label="给发起人留言"
          aside={`介绍你的游戏经验和可配合时间 · ${message.length}/120`}
          rows={4}
          maxLength={120}
          disabled={action.busy}
          value={message}
          onChange={setMessage}
        />
      </div>
      <Panel title="报名须知" className="flex flex-col">
        <p className="text-note text-muted">报名后请保持消息畅通，发起人确认后即可进入语音房间。</p>
        <Facts
          className="mb-auto"
          rows={[
            ['任务赏金', `¥${task.amount}`],
            ['平台服务费', `¥${money(task.platform_fee)}`],
            [
              '预计获得',
              <b key="payout" className="font-semibold">
                ¥{payout}
              </b>,
            ],
          ]}
        />
        <MessageLine>{action.error}</MessageLine>
        <ActionButton action={action} look="primary" busyText="正在提交…" disabled={!message.trim()} onRun={apply}>
          确认报名 →
        </ActionButton>
        <p className="text-hint text-faint">报名本身不会产生支付，任务完成后按平台规则结算。</p>
      </Panel>
    </div>
  );
}
