/*
 * Lists the users banned from a guild, filters them by a search text, and lets a viewer with
 * `canBan` ban more people or lift a ban. One query feeds everything: its status picks failure,
 * skeleton, empty state or list, and its data also tells the add dialog who is banned already.
 * Lifting takes two steps: a row's button stores the user in `lifting`, which opens the confirm
 * dialog, and confirming runs `lift`. That sends the request, closes the dialog and refetches the
 * list.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { SearchBox } from '../../../kit/controls/search-box.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { ArrowRightIcon, ShieldCheckIcon } from '../../../kit/display/icons.ts';
import { ConfirmDialog } from '../../../kit/layers/confirm-dialog.tsx';
import { listOf, textOf } from '../../../kit/record.ts';
import { answerOf } from '../../../service/client.ts';
import { deleteApiGuildsByIdBansByUid } from '../../../service/operations/guilds.ts';
import type { UserSummary } from '../../../service/people/friend.ts';
import { refreshQueries } from '../../../service/query-client.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { matchesSearch, PeopleSkeleton, Person } from '../person.tsx';
import { bansQuery } from '../settings-queries.ts';
import { Naming, TabPage } from '../tab-page.tsx';
import { AddBlacklistModal } from './add-blacklist-modal.tsx';

const illustration = (
  <span className="mb-5 grid size-24 place-items-center rounded-full bg-accent-soft text-accent ring-12 ring-accent/5">
    <ShieldCheckIcon className="size-11" strokeWidth={1.3} />
  </span>
);

/**
 * Without `canBan` the list stays readable, but the buttons that open the two dialogs are not
 * rendered.
 */
export function BlacklistTab({ guildId: id, canBan }: { guildId: string; canBan: boolean }) {
  const bans = useQuery(bansQuery(id));
  // Also needed before the query has data: the add dialog at the end maps over it on every render,
  // whatever state the page is in.
  const banned = listOf(bans.data);
  const [search, setSearch] = useState('');
  const [adding, setAdding] = useState(false);
  // The user the confirm dialog asks about. Undefined means the dialog is closed, so no separate
  // open flag has to be kept in step.
  const [lifting, setLifting] = useState<UserSummary>();

  const lift = async (user: UserSummary) => {
    await withToast({ done: `已解除 ${textOf(user.nickname)} 的黑名单`, failed: '解除黑名单失败' }, () =>
      answerOf(deleteApiGuildsByIdBansByUid({ path: { id, uid: user.user_id } })),
    );
    // Closes the dialog only if it still asks about this user. If A's request is running and the
    // viewer cancels and picks B, `now` is B, so B's question stays open when A's answer arrives.
    setLifting((now) => (now === user ? undefined : now));
    // Comes last, so the dialog doesn't wait for the refetch. The key is taken from the same query
    // the tab reads, which makes the lifted user leave the list.
    await refreshQueries(bansQuery(id).queryKey);
  };

  return (
    <TabPage title="服务器黑名单">
      <SearchBox placeholder="搜索昵称/ID" value={search} onChange={setSearch} className="mb-4 w-72 shrink-0" />
      {bans.isError ? (
        <FailedState onRetry={bans.refetch} className="grow pb-32" />
      ) : bans.isPending ? (
        <PeopleSkeleton />
      ) : banned.length === 0 ? (
        <EmptyState
          icon={illustration}
          title="还没有任何人被加入黑名单，但是万不得已时，不要犹豫。"
          className="grow pb-32"
        >
          {canBan && (
            <Button look="primary" onClick={() => setAdding(true)}>
              添加用户
              <ArrowRightIcon />
            </Button>
          )}
        </EmptyState>
      ) : (
        <ul className="grid min-h-0 grid-cols-2 content-start gap-2.5 overflow-y-auto pb-8">
          {banned
            .filter((user) => matchesSearch(user, search))
            .map((user) => (
              <li
                key={user.user_id}
                className="flex items-center justify-between gap-3 rounded-m bg-panel py-1 pr-3 pl-1"
              >
                <Person user={user} />
                {canBan && (
                  <Button look="ghost-danger" size="s" onClick={() => setLifting(user)}>
                    撤销拉黑
                  </Button>
                )}
              </li>
            ))}
        </ul>
      )}
      <AddBlacklistModal
        open={adding}
        onClose={() => setAdding(false)}
        guildId={id}
        bannedUids={new Set(banned.map(({ user_id }) => user_id))}
      />
      <ConfirmDialog
        open={lifting !== undefined}
        onClose={() => setLifting(undefined)}
        onConfirm={() => lifting && lift(lifting)}
        title="解除黑名单"
        confirmText="解除"
        content={<Naming before="你确定要将" name={textOf(lifting?.nickname)} after="从黑名单中移除吗？" />}
      />
    </TabPage>
  );
}
