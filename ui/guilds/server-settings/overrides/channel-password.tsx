import { useState } from 'react';
import { SettingRow } from '../../../kit/controls/setting-row.tsx';
import { Switch } from '../../../kit/controls/switch.tsx';
import { answerOf, getErrorMessage } from '../../../service/client.ts';
import { putApiGuildsByIdChannelsByCid } from '../../../service/operations/guilds.ts';
import { RoomPasswordDialog } from '../../../service/room/room-password-dialog.tsx';
import { toast } from '../../../service/window/toast-store.ts';
import { useLateFailure } from '../../../service/window/use-late-failure.ts';

interface ChannelPasswordProps {
  path: { id: string; cid: string };
  hasPassword: boolean;
  onSaved: () => unknown;
}

/** The channel's password setting. Unlike the permissions, it is saved immediately. */
export function ChannelPassword({ path, hasPassword, onSaved }: ChannelPasswordProps) {
  const [{ given, on }, setShown] = useState({ given: hasPassword, on: hasPassword });
  if (given !== hasPassword) setShown({ given: hasPassword, on: hasPassword });
  const [dialog, setDialog] = useState<{ error?: string }>();
  const [busy, setBusy] = useState(false);
  const reportIfClosed = useLateFailure();

  const write = async (password: string) => {
    setBusy(true);
    try {
      await answerOf(putApiGuildsByIdChannelsByCid({ path, body: { password } }));
      setShown((now) => ({ ...now, on: password !== '' }));
      setDialog(undefined);
      void onSaved();
      toast('success', password ? '频道密码已开启' : '频道密码已关闭');
    } catch (failure) {
      const error = getErrorMessage(failure, password ? '设置频道密码失败' : '关闭频道密码失败');
      if (!password) toast('error', error);
      else {
        setDialog({ error });
        reportIfClosed(error);
      }
    }
    setBusy(false);
  };

  return (
    <div>
      <SettingRow title="频道密码" description="开启频道密码后，所有知道密码的成员都可以访问此频道">
        <Switch
          label="频道密码"
          checked={on}
          disabled={busy}
          onChange={(wanted) => (wanted ? setDialog({}) : write(''))}
        />
      </SettingRow>
      <RoomPasswordDialog
        open={dialog !== undefined}
        onClose={() => busy || setDialog(undefined)}
        onConfirm={write}
        error={dialog?.error}
        onClearError={() => setDialog({})}
        title="频道密码"
        description="请设置频道 4 位密码"
      />
    </div>
  );
}
