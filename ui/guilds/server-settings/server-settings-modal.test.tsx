// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { Permissions } from '../../service/guild/guild-permissions.ts';
import { queryClient } from '../../service/query-client.ts';
import { ServerSettingsModal } from './server-settings-modal.tsx';

vi.mock('../../service/window/toast-store.ts');
// Without a layout, the list would have no room for a row.
vi.mock('../../kit/display/virtual-list.tsx', () => ({
  VirtualList: ({ items, children }: { items: object[]; children(item: object): ReactNode }) => items.map(children),
}));

/** What the service stores, and the bodies that it was sent. */
let guild: object;
let roleIds: string[];
let sent: object[];
/** Answers the pending write; further ones are answered at once. */
let release: () => void;
let readable: boolean;

beforeEach(async () => {
  guild = { id: '1', name: '旧名', description: '' };
  roleIds = [];
  sent = [];
  readable = true;
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  const read = (path: string) => {
    if (path.endsWith('/roles'))
      return ['甲', '乙'].map((id, position) => ({ id, name: id, position, permissions: 0 }));
    if (!path.endsWith('/members')) return guild;
    return { list: [{ user_id: 7, nickname: '七喜', roles: roleIds.map((role_id) => ({ role_id })) }], total: 1 };
  };
  vi.stubGlobal('fetch', async (request: Request) => {
    if (request.method === 'GET')
      return readable
        ? Response.json({ code: 0, data: read(request.url) })
        : Response.json({ code: 1 }, { status: 404 });
    const body = JSON.parse(await request.text());
    sent.push(body);
    await released;
    if ('role_ids' in body) roleIds = body.role_ids;
    else guild = { ...guild, ...body };
    return Response.json({ code: 0 });
  });
  queryClient.clear();
  const root = testRoot();
  await act(async () =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <ServerSettingsModal
          {...{
            open: true,
            guildId: '1',
            isOwner: true,
            myPermissions: Permissions.MANAGE_GUILD + Permissions.MANAGE_ROLES,
          }}
          {...{ onClose() {}, onDeleted() {}, onChannelDeleted() {} }}
        />
      </QueryClientProvider>,
    ),
  );
});

const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 20)));
async function press(name: string) {
  const button = findButton(name) ?? document.querySelector<HTMLElement>(`[aria-label="${name}"]`);
  if (!button) throw new Error(`No button "${name}"`);
  act(() => button.click());
  await settle();
}
const field = (label: string) => {
  const id = [...document.querySelectorAll('label')].find((one) => one.textContent === label)?.htmlFor;
  return document.getElementById(id ?? '') as HTMLInputElement;
};
async function answerWrite() {
  release();
  await settle();
}

describe('a change in the server settings', () => {
  test('a new name stays the base of the next save when the guild can’t be read again', async () => {
    await settle();
    typeInto(field('服务器名称'), '新名');
    await press('保存');
    readable = false;
    await answerWrite();
    expect(field('服务器名称').value).toBe('新名');
    typeInto(field('服务器简介'), '简介');
    await press('保存');
    expect(sent).toEqual([
      { name: '新名', description: '' },
      { name: '新名', description: '简介' },
    ]);
  });

  test('a save runs on when its tab is left, and no second one can undo it', async () => {
    await settle();
    typeInto(field('服务器名称'), '新名');
    await press('保存');
    await press('服务器成员');
    await press('基本信息');
    typeInto(field('服务器简介'), '简介');
    await press('保存');
    await answerWrite();
    expect([sent.length, field('服务器名称').value]).toEqual([1, '新名']);
    await press('保存');
    expect(sent.at(-1)).toEqual({ name: '新名', description: '简介' });
  });

  test('a member whose role is being changed takes no second one, also after the tab was left', async () => {
    await press('服务器成员');
    const add = '为 七喜 添加角色';
    await press(add);
    await press('甲');
    await press('基本信息');
    await press('服务器成员');
    expect(document.querySelector<HTMLButtonElement>(`[aria-label="${add}"]`)?.disabled).toBe(true);
    await answerWrite();
    await press(add);
    await press('乙');
    expect(sent).toEqual([{ role_ids: ['甲'] }, { role_ids: ['甲', '乙'] }]);
  });
});
