/*
 * Shows the user's nickname in a guild and saves a changed one. The text comes from the cached
 * membership until the user types, and what was typed takes its place from then on. After a
 * successful save the membership in the cache is patched and the member list is marked stale, so
 * both follow without reopening anything; a failure leaves the cache and the dialog as they were.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { useLimitedInput } from '../../kit/controls/behaviour/limited-input.ts';
import { Field } from '../../kit/controls/field.tsx';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen, useIsOpen } from '../../kit/layers/opening.tsx';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { guildMembershipQuery, guildMembersKey } from '../../service/guild/guild-queries.ts';
import { putApiGuildsByIdMembersByUid } from '../../service/operations/guilds.ts';
import {
  countNicknameCharacters,
  limitNicknameCharacters,
  NICKNAME_MAX_LENGTH,
} from '../../service/people/nickname.ts';
import { toast } from '../../service/window/toast-store.ts';

interface ServerNicknameModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  currentUserId: string;
}

/** Edits the user's nickname in one guild. */
export const ServerNicknameModal = resetOnOpen(
  ({ open, onClose, guildId, currentUserId }: ServerNicknameModalProps) => {
    const cache = useQueryClient();
    const membership = guildMembershipQuery(guildId);
    // An empty string stands both for no nickname and for a membership that hasn't loaded.
    const current = useQuery({ ...membership, enabled: open && guildId !== '' }).data?.nickname ?? '';
    // Undefined means that nothing has been typed, while an empty string means that the user
    // cleared the field. That is why it is combined with `??`: `||` would bring the old nickname
    // back on clearing.
    const [typed, setTyped] = useState<string>();
    const limited = useLimitedInput(limitNicknameCharacters, setTyped);
    const isOpen = useIsOpen(open);
    // Length, comparison and request all use the trimmed text. Typing " 阿飞 " over "阿飞" gives "阿飞"
    // again, so there is nothing to submit.
    const nickname = (typed ?? current).trim();
    const length = countNicknameCharacters(nickname);
    const fits = length <= NICKNAME_MAX_LENGTH;

    const [save, saving] = useBusy(async () => {
      try {
        // Thrown inside the `try` so that it ends in the same toast as a failed request. Without
        // it an empty user id would be sent as 0, since Number('') is 0.
        if (!guildId || !currentUserId) throw new Error('缺少 guildId 或 currentUserId');
        await answerOf(
          putApiGuildsByIdMembersByUid({
            path: { id: guildId, uid: Number(currentUserId) },
            body: { nickname },
          }),
        );
      } catch (error) {
        return toast('error', getErrorMessage(error, '保存失败'));
      }
      // Returning undefined from the updater leaves the cache untouched, so a membership that was
      // never loaded isn't invented from the nickname alone.
      cache.setQueryData(membership.queryKey, (known) => known && { ...known, nickname });
      // Not awaited: the dialog needn't wait for the member list to be fetched again.
      void cache.invalidateQueries({ queryKey: guildMembersKey(guildId) });
      toast('success', '昵称已更新');
      if (isOpen()) onClose();
    });

    return (
      <FormDialog
        open={open}
        onClose={onClose}
        title="我的服务器内昵称"
        subtitle="留空将使用账号昵称"
        width={420}
        submitText={saving ? '保存中...' : '保存'}
        canSubmit={fits && nickname !== current.trim()}
        busy={saving}
        cancelDisabled={saving}
        onSubmit={save}
      >
        <Field
          aria-label="服务器昵称"
          placeholder="输入新的服务器昵称"
          autoFocus
          value={typed ?? current}
          {...limited}
          end={
            <span className={`text-hint tabular-nums ${fits ? 'text-faint' : 'text-danger-text'}`}>
              {length}/{NICKNAME_MAX_LENGTH}
            </span>
          }
        />
      </FormDialog>
    );
  },
);
