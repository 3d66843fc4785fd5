/*
 * Lets the user request the deletion of the account after confirming it in a dialog. The
 * confirmation sends the request, closes the dialog and signs the user out with a message that
 * gives the date, if there is one. A failure in these steps ends in a toast.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { answerOf } from '../../service/client.ts';
import { postApiUserAccountDeletion } from '../../service/operations/user.ts';
import { sendOnce, toastFailure } from '../../service/send-once.ts';
import { signOutSaying } from '../../service/session/logout.ts';
import { formatAccountDeletionTime } from './account-validators.ts';

export function AccountDeletion() {
  const [asking, setAsking] = useState(false);
  const [requestAccountDeletion, busy] = useBusy(async () => {
    try {
      // Otherwise a user who believes it failed, and stays signed in, would lose the account a week later.
      const request = await sendOnce({
        // The wording for an unclear outcome differs from the plain failure below: the request may
        // have arrived, and the user has to know that signing in again withdraws it.
        send: () => answerOf(postApiUserAccountDeletion()),
        unclear: '申请注销失败，但申请可能已提交，重新登录即可撤回',
      });
      // The answer may lack a date; the message then leaves it out.
      const time = formatAccountDeletionTime(request?.scheduled_at);
      // Reached only after the request has succeeded, so a failed one leaves the dialog open for
      // another try.
      setAsking(false);
      // No word about signing in again, which would withdraw the request.
      await signOutSaying(time ? `注销申请已提交，${time} 后生效` : '注销申请已提交');
    } catch (failure) {
      toastFailure(failure, '申请注销失败');
    }
  });
  return (
    <div className="flex min-h-12 items-center justify-between gap-6">
      <p className="text-muted">申请注销账号后7天的冷静期，7天内登录此账号即视作撤回申请</p>
      <Button look="ghost-danger" size="s" onClick={() => setAsking(true)}>
        注销账号
      </Button>
      <ConfirmDialog
        open={asking}
        onClose={() => setAsking(false)}
        onConfirm={requestAccountDeletion}
        title="注销账号"
        content="提交后账号进入 7 天冷静期。冷静期内重新登录会自动取消注销申请。"
        confirmText={busy ? '提交中' : '确认注销'}
      />
    </div>
  );
}
