/*
 * Manages a guild's channels and groups: create, edit, reorder, transfer and delete. Two queries
 * are merged into groups, which the search then narrows for display, while the selection applies
 * to all groups. One `dialog` state decides which dialog is open. Reordering and the confirmed
 * actions go through `sequence`, which allows one run per guild and reloads the lists at its end;
 * actions started from a dialog also pass `confirmed`, which reports the outcome and closes it.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { SearchBox } from '../../../kit/controls/search-box.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { PlusIcon, RepeatIcon, TrashIcon } from '../../../kit/display/icons.ts';
import { Skeleton } from '../../../kit/display/skeleton.tsx';
import { ConfirmDialog } from '../../../kit/layers/confirm-dialog.tsx';
import { Menu, MenuItem } from '../../../kit/layers/menu.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { toggled } from '../../../kit/toggled.ts';
import { answerOf } from '../../../service/client.ts';
import { guildStructureKeys } from '../../../service/guild/guild-queries.ts';
import {
  deleteApiGuildsByIdCategoriesByCid,
  deleteApiGuildsByIdChannelsByCid,
  putApiGuildsByIdChannelsByCid,
} from '../../../service/operations/guilds.ts';
import { refreshQueries } from '../../../service/query-client.ts';
import { toast } from '../../../service/window/toast-store.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { categoryChoices, NO_CATEGORY } from '../../channel-tree.ts';
import { CategoryFormModal } from '../../dialogs/category-form-modal.tsx';
import { CreateChannelModal } from '../../dialogs/create-channel-modal.tsx';
import { runLastingSave, useIsSaving } from '../lasting-save.ts';
import { categoriesQuery, channelsQuery } from '../settings-queries.ts';
import { Naming, TabPage } from '../tab-page.tsx';
import { ChannelGroupSection } from './channel-group-section.tsx';
import { type ChannelGroup, channelGroups, searchGroups, selectionSummary } from './channel-groups.ts';
import { TransferChannelDialog } from './transfer-channel-dialog.tsx';

/**
 * 'category' serves two purposes: with a group in the dialog state it edits that group, without
 * one it creates a new one.
 */
type DialogKind = 'category' | 'channel' | 'transfer' | 'delete-channels' | 'delete-category';
/**
 * The shared start value of two states, typed read-only because changing it in place would alter
 * both.
 */
const NONE: ReadonlySet<string> = new Set();

interface ChannelManagementTabProps {
  guildId: string;
  /** The page behind the settings may show one of these channels, or the user may talk in one. */
  onChannelDeleted: (...ids: string[]) => unknown;
}

export function ChannelManagementTab({ guildId: id, onChannelDeleted }: ChannelManagementTabProps) {
  const categories = useQuery(categoriesQuery(id));
  const channels = useQuery(channelsQuery(id));
  // Missing data counts as empty, so whatever has loaded can be shown when the other query fails.
  const groups = channelGroups(categories.data ?? [], channels.data ?? []);
  const reload = () => refreshQueries(...guildStructureKeys(id));

  const [search, setSearch] = useState('');
  // Holds the folded groups, so new ones start unfolded.
  const [collapsed, setCollapsed] = useState(NONE);
  const [selection, setSelection] = useState(NONE);
  // Looks through all groups, not the search results: a ticked channel hidden by the search still
  // counts in the summary and is still transferred or deleted.
  const selected = groups.flatMap((group) => group.channels).filter((channel) => selection.has(channel.id));
  // In the order of selection. A channel that is no longer listed can't be unticked, and would fail every request.
  const selectedIds = [...selection].filter((cid) => selected.some((channel) => channel.id === cid));
  const shown = searchGroups(groups, search.trim());

  const createMenu = usePopup();
  // Each opening stores a new object, so identity tells one opening from the next, even of the
  // same kind.
  const [dialog, setDialog] = useState<{ kind: DialogKind; group?: ChannelGroup }>();
  const dialogOf = (kind: DialogKind) => ({ open: dialog?.kind === kind, onClose: () => setDialog(undefined) });

  // Contains the guild's id, so a run in one guild doesn't block another.
  const sequences = `channels ${id}`;
  const running = useIsSaving(sequences);
  /**
   * Runs one request sequence at a time, also when the tab was left and opened again. Refetches after a failure too:
   * earlier requests may have succeeded.
   */
  const sequence = (work: () => Promise<unknown>) =>
    runLastingSave(sequences, async () => {
      // A rejection here would skip the reload, which is why `reorder` catches its own errors.
      await work();
      // Part of the save, so another sequence is ignored until the reload has settled.
      await reload();
    });
  // Closes the dialog only if `withToast` reports success and the same opening is still shown.
  // `dialog` is the one from the render in which the user confirmed; if another was opened while
  // the requests ran, `now` differs and stays. After a failure the dialog remains for another try.
  const confirmed = (texts: { done: string; failed: string }, work: () => Promise<unknown>) =>
    sequence(async () => (await withToast(texts, work)) && setDialog((now) => (now === dialog ? undefined : now)));
  // The body names just the fields to change, such as a position alone.
  const change = (cid: string, body: object) => answerOf(putApiGuildsByIdChannelsByCid({ path: { id, cid }, body }));

  // Sends each channel its index in the new order, one request after another: b, c, a become
  // positions 0, 1 and 2. The first failure ends the loop.
  const reorder = (order: string[]) =>
    sequence(async () => {
      // Catching here lets `sequence` go on to the reload, which replaces a half-saved order with
      // the one the server holds.
      try {
        for (const [position, cid] of order.entries()) await change(cid, { position });
      } catch {
        toast('error', '排序更新失败');
      }
    });
  const transfer = (target: string) => {
    // The transfer button is enabled without a selection, so the check is made here.
    if (selectedIds.length === 0) return toast('info', '请先选择频道');
    return confirmed({ done: '转移成功', failed: '转移失败' }, async () => {
      // The top-level group has no category id of its own. `NO_CATEGORY` is only a local marker
      // and must be turned into the `is_top_level` flag.
      for (const cid of selectedIds)
        await change(cid, target === NO_CATEGORY ? { is_top_level: true } : { category_id: target });
      // Reached only when every request succeeded. After a failure the ticks stay, and a second
      // try sends all of them again.
      setSelection(NONE);
    });
  };
  const deleteChannels = () =>
    confirmed({ done: '删除成功', failed: '删除失败' }, async () => {
      // Tracks progress, so a failure halfway is handled exactly. If b fails among a, b, c, this
      // holds only a; b and c stay ticked for the next try.
      const deleted: string[] = [];
      try {
        for (const cid of selectedIds) {
          await answerOf(deleteApiGuildsByIdChannelsByCid({ path: { id, cid } }));
          deleted.push(cid);
        }
      } finally {
        // In `finally`, so it also runs after a failure, whose error still reaches `withToast`.
        // Starting from `now` keeps ticks changed while the requests ran.
        setSelection((now) => new Set([...now].filter((cid) => !deleted.includes(cid))));
        // Reports channels that are gone even if a later one failed. Not awaited, so the dialog
        // and the reload don't wait for it.
        if (deleted.length > 0) void onChannelDeleted(...deleted);
      }
    });
  // Here `cid` is a category's id, not a channel's.
  const deleteCategory = ({ id: cid, name }: ChannelGroup) =>
    confirmed({ done: `已删除分组：${name}`, failed: '删除分组失败' }, () =>
      answerOf(deleteApiGuildsByIdCategoriesByCid({ path: { id, cid } })),
    );

  // Loading takes precedence: if one query failed while the other is pending, the skeletons are
  // shown. After that, a failure appears below the groups that did load, and its retry reloads
  // both queries.
  const failed = categories.isError || channels.isError;
  const loading = categories.isPending || channels.isPending;
  return (
    <TabPage title="频道管理">
      <div className="flex items-center gap-2.5">
        <Button look="primary" onClick={createMenu.toggle}>
          <PlusIcon />
          创建
        </Button>
        <Button onClick={() => setDialog({ kind: 'transfer' })}>
          <RepeatIcon />
          转移频道
        </Button>
        <Button
          look="ghost-danger"
          disabled={selected.length === 0}
          onClick={() => setDialog({ kind: 'delete-channels' })}
        >
          <TrashIcon />
          删除
        </Button>
        <SearchBox placeholder="搜索" value={search} onChange={setSearch} className="ml-auto w-60" />
      </div>
      <p className="my-3 text-note text-muted">{selectionSummary(selected)}</p>
      <div
        aria-busy={running}
        className="-mr-4 grid min-h-0 grid-cols-1 content-start gap-2.5 overflow-y-scroll pr-2 pb-8 transition-opacity aria-busy:opacity-70"
      >
        {loading ? (
          [1, 2, 3].map((key) => <Skeleton key={key} className="h-32 rounded-m" />)
        ) : (
          <>
            {shown.map((group) => (
              <ChannelGroupSection
                key={group.id}
                group={group}
                collapsed={collapsed.has(group.id)}
                sortable={!search.trim()}
                selection={selection}
                onToggleCollapsed={() => setCollapsed(toggled(collapsed, group.id))}
                onToggleChannel={(cid) => setSelection(toggled(selection, cid))}
                onReorder={reorder}
                onEdit={() => setDialog({ kind: 'category', group })}
                onDelete={() => setDialog({ kind: 'delete-category', group })}
              />
            ))}
            {failed ? (
              <FailedState onRetry={reload} className="py-16" />
            ) : (
              shown.length === 0 && <EmptyState title="没有找到频道" className="py-16" />
            )}
          </>
        )}
      </div>

      {createMenu.anchor && (
        <Menu anchor={createMenu.anchor} onClose={createMenu.close} align="start" width={168}>
          <MenuItem onSelect={() => setDialog({ kind: 'category' })}>创建分组</MenuItem>
          <MenuItem onSelect={() => setDialog({ kind: 'channel' })}>创建频道</MenuItem>
        </Menu>
      )}
      <CategoryFormModal {...dialogOf('category')} guildId={id} category={dialog?.group} onSuccess={reload} />
      <CreateChannelModal
        {...dialogOf('channel')}
        guildId={id}
        categories={categoryChoices({ categories: groups.filter((group) => !group.isTopLevel) })}
        onSuccess={reload}
      />
      <TransferChannelDialog {...dialogOf('transfer')} groups={groups} onTransfer={transfer} />
      <ConfirmDialog
        {...dialogOf('delete-channels')}
        onConfirm={deleteChannels}
        title="批量删除频道"
        confirmText="删除频道"
        content={
          <Naming
            before="你确定要删除"
            name={selected.map(({ name }) => name).join('、')}
            after="频道，该操作无法撤销。"
          />
        }
      />
      <ConfirmDialog
        {...dialogOf('delete-category')}
        onConfirm={() => dialog?.group && deleteCategory(dialog.group)}
        title="删除分组"
        confirmText="删除分组"
        content={<Naming before="确定要删除" name={dialog?.group?.name} after="分组吗？分组下存在频道时无法删除。" />}
      />
    </TabPage>
  );
}
