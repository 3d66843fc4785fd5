import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { UnsavedChangesBar } from '../../../kit/controls/unsaved-changes-bar.tsx';
import { EmptyState } from '../../../kit/display/empty-state.tsx';
import { FailedState } from '../../../kit/display/failed-state.tsx';
import { PlusIcon, ShieldIcon } from '../../../kit/display/icons.ts';
import { LoadingState } from '../../../kit/display/loading-state.tsx';
import { withTimeOut } from '../../../kit/flow.ts';
import { useKeptState } from '../../../kit/hooks/use-kept-state.ts';
import { ConfirmDialog } from '../../../kit/layers/confirm-dialog.tsx';
import { useStore } from '../../../kit/store.ts';
import { answerOf } from '../../../service/client.ts';
import { READ_WITHIN_MS } from '../../../service/fetch-in-time.ts';
import type { GuildRole } from '../../../service/guild/guild.ts';
import { guildKey, guildMembersKey } from '../../../service/guild/guild-queries.ts';
import {
  deleteApiGuildsByIdRolesByRid,
  postApiGuildsByIdRoles,
  putApiGuildsByIdRolesByRid,
} from '../../../service/operations/guilds.ts';
import { queryClient, readLatest, refreshQueries } from '../../../service/query-client.ts';
import { withToast } from '../../../service/window/with-toast.ts';
import { useIsSaving, useLastingSave } from '../lasting-save.ts';
import { rolesQuery } from '../settings-queries.ts';
import { SortableList } from '../sortable-list.tsx';
import { BAR_PLACE, Naming, TabPage } from '../tab-page.tsx';
import { createRoleEditor, isDirty, ROLE_LIMIT, type Role, type RoleService, selectedRole } from './role-editor.ts';
import { RoleListItem } from './role-list-item.tsx';
import { RolePermissions } from './role-permissions.tsx';

const roleService = (id: string): RoleService => ({
  async list() {
    // A fetch that started before the writes would return the old list.
    await queryClient.cancelQueries(rolesQuery(id));
    return withTimeOut(READ_WITHIN_MS, () => queryClient.fetchQuery({ ...rolesQuery(id), staleTime: 0 }));
  },
  create: (body) => answerOf(postApiGuildsByIdRoles({ path: { id }, body })),
  update: (rid, body) => answerOf(putApiGuildsByIdRolesByRid({ path: { id, rid }, body })),
  remove: (rid) => answerOf(deleteApiGuildsByIdRolesByRid({ path: { id, rid } })),
});

const saveOf = (guildId: string) => `roles ${guildId}`;

export function RoleSettingsTab({ guildId }: { guildId: string }) {
  const { data, isError, refetch } = useQuery(rolesQuery(guildId));
  const saving = useIsSaving(saveOf(guildId));
  // Started before the tab was left: the roles are out of date until it ends.
  const [earlierSave, setEarlierSave] = useState(saving);
  if (earlierSave && !saving) setEarlierSave(false);
  if (data && !earlierSave) return <Roles guildId={guildId} answer={data} />;
  return isError ? (
    <FailedState onRetry={refetch} className="h-full" />
  ) : (
    <LoadingState className="h-full">加载中…</LoadingState>
  );
}

function Roles({ guildId, answer }: { guildId: string; answer: GuildRole[] }) {
  const [editor, , keep] = useKeptState(saveOf(guildId), () => createRoleEditor(answer, roleService(guildId)));
  useEffect(() => editor.receive(answer), [editor, answer]);
  const state = useStore(editor);
  const { roles } = state;
  const selected = selectedRole(state);
  const [deleting, setDeleting] = useState<Role>();
  const list = useRef<HTMLDivElement>(null);

  const [save, saving] = useLastingSave(saveOf(guildId), async () => {
    const latest = await readLatest(rolesQuery(guildId));
    if (latest) editor.receive(latest);
    if (!(await withToast({ done: '保存成功', failed: '保存失败' }, editor.save))) keep(editor);
    void refreshQueries(guildKey(guildId), guildMembersKey(guildId));
  });
  const add = () => {
    editor.add();
    requestAnimationFrame(() => list.current?.scrollTo({ top: list.current.scrollHeight }));
  };

  return (
    <TabPage title="角色权限" subtitle={`当前可设置 ${ROLE_LIMIT} 个角色，已设置${roles.length}个角色`}>
      <div className="flex min-h-0 grow gap-8">
        <div className="flex w-70 shrink-0 flex-col pb-24">
          <div className="flex min-h-0 flex-col rounded-m bg-panel p-1.5">
            <header className="flex h-9 shrink-0 items-center justify-between pl-2.5">
              <h4 className="text-note font-medium text-muted">角色权限</h4>
              <Button
                look="ghost"
                size="s"
                disabled={roles.length >= ROLE_LIMIT}
                onClick={add}
                className="px-2 text-accent"
              >
                <PlusIcon />
                添加新角色
              </Button>
            </header>
            <div ref={list} className="min-h-0 overflow-y-auto">
              <SortableList ids={roles.map(({ id }) => id)} onMove={editor.move}>
                {roles.map((role, index) => (
                  <RoleListItem
                    key={role.id}
                    role={role}
                    index={index}
                    selected={role === selected}
                    editor={editor}
                    onDelete={setDeleting}
                  />
                ))}
              </SortableList>
            </div>
          </div>
          <p className="mt-3 px-1 text-hint text-faint">
            角色列表中，排序越靠上的角色等级越高，可拖动调整排序。用户会使用所拥有的最高等级角色的颜色。
          </p>
        </div>
        {selected ? (
          <RolePermissions role={selected} onChange={(changes) => editor.edit(selected.id, changes)} />
        ) : (
          <EmptyState icon={<ShieldIcon />} title="请选择左侧角色" className="grow" />
        )}
      </div>
      <UnsavedChangesBar
        visible={isDirty(state)}
        onSave={save}
        onReset={() => saving || editor.reset()}
        className={BAR_PLACE}
      />
      <ConfirmDialog
        open={deleting !== undefined}
        onClose={() => setDeleting(undefined)}
        onConfirm={() => {
          if (deleting) editor.remove(deleting.id);
          setDeleting(undefined);
        }}
        title="删除角色"
        confirmText="删除"
        content={
          <Naming
            before="你确定要删除角色"
            name={deleting?.name}
            after="？拥有该角色的成员将失去对应权限，该操作无法撤销。"
          />
        }
      />
    </TabPage>
  );
}
