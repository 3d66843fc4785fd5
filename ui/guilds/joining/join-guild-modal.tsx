/*
 * Renders the dialog for joining a guild by invitation or id. The text is parsed on each render by
 * readJoinTarget, and the result both enables the button and decides which request join sends.
 * Unrecognised text is reported at the field, a failed request in a toast.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { RequiredLabel } from '../../kit/controls/labelled.tsx';
import { Dialog } from '../../kit/layers/dialog.tsx';
import { getErrorMessage } from '../../service/client.ts';
import { acceptGuildInvite, joinGuild } from '../../service/guild/join-guild.ts';
import { toast } from '../../service/window/toast-store.ts';
import { readJoinTarget } from './join-target.ts';

interface JoinGuildModalProps {
  open: boolean;
  onClose: () => void;
  onBack: () => void;
}

export function JoinGuildModal({ open, onClose, onBack }: JoinGuildModalProps) {
  const [text, setText] = useState('');
  const [error, setError] = useState('');
  const target = readJoinTarget(text);

  const [join, joining] = useBusy(async () => {
    // The button is disabled without a target, but Enter in the field calls join directly and can
    // get here.
    if (!target) return setError('无法识别服务器ID，请输入有效的邀请链接或服务器ID');
    setError('');
    try {
      // An invitation is accepted by its code; any other target is joined by the guild's id.
      if ('code' in target) await acceptGuildInvite(target.code);
      else await joinGuild(target.guildId);
    } catch (failure) {
      return toast('error', getErrorMessage(failure, '加入服务器失败'));
    }
    toast('success', '加入服务器成功');
    // Cleared only after success, so a failed attempt keeps the text for another try.
    setText('');
    onClose();
  });

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="加入服务器"
      subtitle="通过邀请链接或服务器 ID 加入现有社区"
      footer={
        <>
          <Button onClick={onBack}>后退</Button>
          <Button look="primary" busy={joining} disabled={!target && !joining} onClick={join}>
            {joining ? '加入中...' : '加入服务器'}
          </Button>
        </>
      }
    >
      <p className="mb-4 text-note text-faint">输入后会自动识别邀请链接中的服务器 ID</p>
      <Field
        label={<RequiredLabel>邀请链接</RequiredLabel>}
        aria-required
        placeholder="请输入即时邀请链接或服务器ID"
        autoFocus
        value={text}
        onChange={(next) => {
          // Editing also removes the error, which described the earlier text.
          setText(next);
          setError('');
        }}
        // During IME composition, Enter belongs to the input method.
        onKeyDown={({ key, nativeEvent }) => key === 'Enter' && !nativeEvent.isComposing && join()}
        error={error}
      />
    </Dialog>
  );
}
