/*
 * Renders the buttons of an order's call: microphone, headphones, device settings, and joining or
 * leaving. Joining, leaving and toggling go through the `call` object given by the parent, while
 * the microphone and speaker states are read from the voice store. Leaving needs a second step in
 * a dialog, which shares the call's action for its busy state and error.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import {
  GearIcon,
  HangUpIcon,
  HeadphonesIcon,
  HeadphonesOffIcon,
  MicIcon,
  MicOffIcon,
  PhoneIcon,
} from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { SettingsModal } from '../../screens.ts';
import { useVoice } from '../../voice/react/use-voice.ts';
import { ActionButton } from '../parts/action.tsx';
import { CompanionDialog } from '../parts/companion-dialog.tsx';
import type { OrderCall } from './use-order-call.ts';

/**
 * Here `aria-pressed` stands for muted, so the pressed look is the red one.
 */
const TOGGLE = 'w-36 px-0 aria-pressed:bg-danger/15 aria-pressed:text-danger-text';

export function CallControls({ call }: { call: OrderCall }) {
  const { inRoom, connecting, action } = call;
  const { micOn, speakerOn } = useVoice(({ micOn, speakerOn }) => ({ micOn, speakerOn }));
  // One value for both dialogs, so they can't be open together; `undefined` means that neither is.
  const [dialog, setDialog] = useState<'settings' | 'leave'>();
  const close = () => setDialog(undefined);
  // The toggles need a joined room and no action in progress. Outside the room they aren't shown
  // as pressed either, whatever the voice store says. The settings button doesn't depend on this
  // and works before joining.
  const idle = !inRoom || action.busy;
  return (
    <div className="flex flex-wrap justify-center gap-2.5">
      <Button disabled={idle} aria-pressed={inRoom && !micOn} onClick={() => void call.toggleMic()} className={TOGGLE}>
        {micOn ? <MicIcon /> : <MicOffIcon />}
        {micOn ? '麦克风已开启' : '麦克风已静音'}
      </Button>
      <Button
        disabled={idle}
        aria-pressed={inRoom && !speakerOn}
        onClick={() => void call.toggleSpeaker()}
        className={TOGGLE}
      >
        {speakerOn ? <HeadphonesIcon /> : <HeadphonesOffIcon />}
        {speakerOn ? '耳机声音开启' : '耳机已静音'}
      </Button>
      <Button onClick={() => setDialog('settings')}>
        <GearIcon />
        设备设置
      </Button>
      {inRoom ? (
        <Button
          look="danger"
          ignoreDoubleClick
          disabled={action.busy}
          onClick={() => setDialog('leave')}
          className="w-32"
        >
          <HangUpIcon />
          退出语音
        </Button>
      ) : (
        <Button
          look="primary"
          ignoreDoubleClick
          disabled={connecting || !call.room.data}
          onClick={call.join}
          className="w-32 px-0"
        >
          <PhoneIcon />
          {connecting ? '正在连接…' : '进入语音'}
        </Button>
      )}
      <SettingsModal open={dialog === 'settings'} defaultTab="voice" onClose={close} />
      {dialog === 'leave' && <LeaveDialog call={call} onClose={close} />}
    </div>
  );
}

/**
 * Closing is ignored while the action is busy, so the dialog stays to show the outcome. It closes
 * after `leave` has succeeded; when that rejects, `onClose` isn't reached and the dialog remains
 * open for the error and another try.
 */
function LeaveDialog({ call: { action, leave }, onClose }: { call: OrderCall; onClose: () => void }) {
  return (
    <CompanionDialog title="退出语音房间" variant="order" onClose={() => action.busy || onClose()} className="w-110">
      <h3 className="text-lead font-semibold">暂时离开，订单继续</h3>
      <p className="mt-1 text-muted">
        退出只会断开语音，不会结束或取消订单。
        <br />
        需要时，你可以从订单重新进入房间。
      </p>
      <MessageLine className="mt-4">{action.error}</MessageLine>
      <div className="mt-6 flex justify-end gap-2.5">
        <Button disabled={action.busy} onClick={onClose}>
          继续通话
        </Button>
        <ActionButton look="danger" action={action} busyText="正在退出…" onRun={() => leave().then(onClose)}>
          确认退出语音
        </ActionButton>
      </div>
    </CompanionDialog>
  );
}
