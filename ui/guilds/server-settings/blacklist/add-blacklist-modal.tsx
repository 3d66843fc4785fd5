/*
 * Lets the user tick guild members and ban them together. Members who are already banned are left
 * out of both the list and the selection, so the set passed in by the parent decides what can
 * still be done. Confirming sends one request for each person and then refreshes the list of bans,
 * also after a failure.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Checkbox } from '../../../kit/controls/checkbox.tsx';
import { SearchBox } from '../../../kit/controls/search-box.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { VirtualList } from '../../../kit/display/virtual-list.tsx';
import { Dialog } from '../../../kit/layers/dialog.tsx';
import { resetOnOpen, useIsOpen } from '../../../kit/layers/opening.tsx';
import { listOf } from '../../../kit/record.ts';
import { toggled } from '../../../kit/toggled.ts';
import { answerOf } from '../../../service/client.ts';
import { putApiGuildsByIdBansByUid } from '../../../service/operations/guilds.ts';
import { refreshQueries } from '../../../service/query-client.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { matchesSearch, PERSON_HEIGHT, PeopleSkeleton, Person } from '../person.tsx';
import { bansQuery, membersQuery } from '../settings-queries.ts';

interface AddBlacklistModalProps {
  open: boolean;
  onClose: () => void;
  guildId: string;
  /**
   * Should follow the list of bans, because a retry relies on it to leave out people who were
   * banned by the first attempt.
   */
  bannedUids: ReadonlySet<number>;
}

export const AddBlacklistModal = resetOnOpen(({ open, onClose, guildId: id, bannedUids }: AddBlacklistModalProps) => {
  // The members are fetched only while the dialog is open.
  const members = useQuery({ ...membersQuery(id, 'blacklist'), enabled: open });
  const [search, setSearch] = useState('');
  // Kept by user id and apart from the search, so ticked people stay selected when the search
  // hides them.
  const [selection, setSelection] = useState<ReadonlySet<number>>(new Set());
  // A function, because confirm must ask again after waiting; the open prop it captured would
  // still say what it was at the click.
  const isOpen = useIsOpen(open);
  const candidates = listOf(members.data?.list).filter(
    (user) => !bannedUids.has(user.user_id) && matchesSearch(user, search),
  );
  // After a partial failure, users who are already banned drop out of the selection.
  const selected = [...selection].filter((uid) => !bannedUids.has(uid));

  const confirm = async () => {
    // The count in the message is fixed before the first request, so bans made along the way don't
    // lower it.
    const done = await withToast(
      { done: `已将 ${selected.length} 名用户加入黑名单`, failed: '添加黑名单失败' },
      async () => {
        // One at a time, and the first failure stops the rest. With 4, 7 and 9 selected and 7
        // failing, 4 is banned and 9 isn't tried. Once the bans are refreshed, 7 and 9 remain
        // selected for another attempt.
        for (const uid of selected) await answerOf(putApiGuildsByIdBansByUid({ path: { id, uid }, body: {} }));
      },
    );
    // The user may have closed the dialog during the requests, and then it isn't closed a second
    // time. After a failure it stays open with the selection.
    if (done && isOpen()) onClose();
    // Runs whatever the outcome, since a failed attempt may still have banned some people.
    await refreshQueries(bansQuery(id).queryKey);
  };

  // The order of the cases matters: a failed first load and a pending one are handled before the
  // empty list, which would otherwise claim that nobody matches. A failed refetch keeps showing
  // the members already loaded.
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="添加黑名单用户"
      subtitle="搜索并选择要加入黑名单的用户"
      height={580}
      footer={
        <>
          <Button onClick={onClose}>取消</Button>
          <Button look="primary" disabled={selected.length === 0} onClick={confirm}>
            确认
          </Button>
        </>
      }
    >
      <div className="flex h-full flex-col">
        <SearchBox placeholder="搜索" value={search} onChange={setSearch} className="shrink-0" />
        {members.isLoadingError ? (
          <FailedState onRetry={members.refetch} className="grow" />
        ) : members.isPending ? (
          <PeopleSkeleton />
        ) : candidates.length === 0 ? (
          <EmptyState title="没有找到匹配的用户" className="grow" />
        ) : (
          <VirtualList
            label="成员"
            items={candidates}
            itemKey={(user) => user.user_id}
            rowHeight={() => PERSON_HEIGHT}
            topKey={search}
            className="-mb-6 min-h-0 grow pt-2 pb-6 fade-ends"
          >
            {(user) => (
              <Checkbox
                checked={selection.has(user.user_id)}
                onChange={() => setSelection(toggled(selection, user.user_id))}
                className="flex gap-1 rounded-s pl-3 hover:bg-hover"
              >
                <Person user={user} />
              </Checkbox>
            )}
          </VirtualList>
        )}
      </div>
    </Dialog>
  );
});
