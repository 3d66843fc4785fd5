// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { Permissions } from '../../service/guild/guild-permissions.ts';
import { queryClient } from '../../service/query-client.ts';
import { ChannelPermissionEditor } from './overrides/channel-permission-editor.tsx';
import { ServerSettingsModal } from './server-settings-modal.tsx';

vi.mock('../../service/window/toast-store.ts');
// Without a layout, the list would have no room for a row.
vi.mock('../../kit/display/virtual-list.tsx', () => ({
  VirtualList: ({ items, children }: { items: object[]; children(item: object): ReactNode }) => items.map(children),
}));

/** What the service stores, and the bodies that it was sent. */
let guild: object;
let roleIds: string[];
/** Those of every role. */
let permissions: number;
/** Those of the channel. */
let overrides: object[];
let sent: object[];
/** Answers the pending write; further ones are answered at once. */
let release: () => void;
let readable: boolean;
let refusing: boolean;
/** Delays the answers to reads of the members. */
let reading: Promise<void> | undefined;

beforeEach(() => {
  guild = { id: '1', name: '旧名', description: '' };
  roleIds = [];
  permissions = 0;
  overrides = [];
  sent = [];
  readable = true;
  refusing = false;
  reading = undefined;
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  const read = (path: string) => {
    if (path.endsWith('/permissions')) return overrides;
    if (path.endsWith('/channels')) return [{ id: 5, name: '大厅' }];
    if (path.endsWith('/roles')) {
      const roles = ['甲', '乙'].map((id, position) => ({ id, name: id, position, permissions }));
      return [...roles, { id: '0', name: '@everyone', is_default: true }];
    }
    if (!path.endsWith('/members')) return guild;
    return { list: [{ user_id: 7, nickname: '七喜', roles: roleIds.map((role_id) => ({ role_id })) }], total: 1 };
  };
  vi.stubGlobal('fetch', async (request: Request) => {
    if (request.url.endsWith('/members')) await reading;
    if (request.method === 'GET')
      return readable
        ? Response.json({ code: 0, data: read(request.url) })
        : Response.json({ code: 1 }, { status: 404 });
    const body = JSON.parse((await request.text()) || '{}');
    sent.push(body);
    await released;
    if (refusing) return Response.json({ code: 1 }, { status: 403 });
    if ('role_ids' in body) roleIds = body.role_ids;
    else guild = { ...guild, ...body };
    return Response.json({ code: 0 });
  });
  queryClient.clear();
});

/** Opens the settings for a manager with these permissions. */
async function open(permissions: (keyof typeof Permissions)[], isOwner = false) {
  const root = testRoot();
  const myPermissions = permissions.reduce((sum, name) => sum + Permissions[name], 0);
  await act(async () =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <ServerSettingsModal
          {...{ open: true, guildId: '1', isOwner, myPermissions }}
          {...{ onClose() {}, onDeleted() {}, onChannelDeleted() {} }}
        />
      </QueryClientProvider>,
    ),
  );
  await settle();
}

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
const textsOf = (selector: string) => [...document.querySelectorAll(selector)].map((one) => one.textContent);
const isDisabled = (label: string) => document.querySelector<HTMLButtonElement>(`[aria-label="${label}"]`)?.disabled;
async function answerWrite() {
  release();
  await settle();
}

describe('a change in the server settings', () => {
  beforeEach(() => open(['MANAGE_GUILD', 'MANAGE_CHANNELS', 'MANAGE_ROLES'], true));

  test('a new name stays the base of the next save when the guild can’t be read again', async () => {
    typeInto(field('服务器名称'), '新名');
    await press('保存');
    readable = false;
    typeInto(field('服务器简介'), '简介');
    await answerWrite();
    expect(['服务器名称', '服务器简介'].map((label) => field(label).value)).toEqual(['新名', '简介']);
    await press('保存');
    expect(sent).toEqual([
      { name: '新名', description: '' },
      { name: '新名', description: '简介' },
    ]);
  });

  test('a save runs on when its tab is left, and no second one can undo it', async () => {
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

  test.each([
    ['基本信息', '隐藏'],
    ['角色权限', '在成员列表中单独显示'],
  ])('edits in %s are there again once, if their save fails after the tab was left', async (tab, button) => {
    const isUnsaved = () => textsOf('[role=status]').includes('注意，你没有保存更改');
    await press(tab);
    await press(button);
    await press('保存');
    await press('服务器成员');
    refusing = true;
    await answerWrite();
    const shown = [];
    for (const next of [tab, '服务器成员', tab]) {
      await press(next);
      shown.push(isUnsaved());
    }
    expect(shown).toEqual([true, false, false]);
  });

  test('a member whose role is being changed takes no second one, also after the tab was left', async () => {
    await press('服务器成员');
    const add = '为 七喜 添加角色';
    await press(add);
    await press('甲');
    await press('基本信息');
    await press('服务器成员');
    expect(isDisabled(add)).toBe(true);
    await answerWrite();
    await press(add);
    await press('乙');
    expect(sent).toEqual([{ role_ids: ['甲'] }, { role_ids: ['甲', '乙'] }]);
  });

  test('the members stay listed although they can’t be read before a role is given', async () => {
    await press('服务器成员');
    readable = false;
    await press('为 七喜 添加角色');
    await press('甲');
    expect([sent, isDisabled('为 七喜 添加角色')]).toEqual([[{ role_ids: ['甲'] }], true]);
    await answerWrite();
  });

  test('a role given just before the tab was left is read before another can be given', async () => {
    await press('服务器成员');
    const add = '为 七喜 添加角色';
    await press(add);
    await press('甲');
    await press('基本信息');
    await answerWrite();
    let answer = () => {};
    reading = new Promise((resolve) => {
      answer = resolve;
    });
    await press('服务器成员');
    expect(isDisabled(add)).toBe(true);
    answer();
    await settle();
    expect(isDisabled(add)).toBe(false);
  });

  test.each([
    [
      'the name of the guild',
      '基本信息',
      () => typeInto(field('服务器简介'), '简介'),
      () => {
        guild = { ...guild, name: '别人起的' };
      },
      { name: '别人起的', description: '简介' },
    ],
    [
      'a permission of a role',
      '角色权限',
      () => press('说话'),
      () => {
        permissions = Permissions.BAN_MEMBERS;
      },
      { permissions: Permissions.BAN_MEMBERS + Permissions.SPEAK },
    ],
  ])('a save keeps %s that another manager has changed since', async (_, tab, edit, change, body) => {
    await press(tab);
    await edit();
    change();
    await press('保存');
    await answerWrite();
    expect(sent).toEqual([body]);
  });

  test('a member keeps the role that another manager has given since', async () => {
    await press('服务器成员');
    roleIds = ['乙'];
    await press('为 七喜 添加角色');
    await press('甲');
    await answerWrite();
    expect(sent).toEqual([{ role_ids: ['乙', '甲'] }]);
  });

  test('the channels are busy while an earlier deletion runs', async () => {
    const isBusy = () => document.querySelector('div[aria-busy=true]') !== null;
    await press('频道管理');
    act(() => document.querySelector<HTMLElement>('li input')?.click());
    await press('删除');
    await press('删除频道');
    await press('基本信息');
    await press('频道管理');
    expect(isBusy()).toBe(true);
    await answerWrite();
    expect(isBusy()).toBe(false);
  });

  test('the roles are not edited while an earlier save of theirs runs', async () => {
    await press('角色权限');
    await press('在成员列表中单独显示');
    await press('保存');
    await press('基本信息');
    await press('角色权限');
    expect(findButton('添加新角色')).toBeUndefined();
    await answerWrite();
    expect(findButton('添加新角色')).toBeDefined();
  });
});

describe('a change of a channel’s permissions', () => {
  const { SEND_MESSAGES, VIEW_CHANNEL } = Permissions;
  const everybody = { id: 1, target_type: 0, target_id: '0', deny: SEND_MESSAGES };
  let show: (open: boolean) => void;
  const toggle = (title: string) =>
    act(() => document.querySelector<HTMLElement>(`[aria-label=${title}] [role=switch]`)?.click());

  beforeEach(() => {
    const root = testRoot();
    show = (open) =>
      act(() =>
        root.render(
          <QueryClientProvider client={queryClient}>
            <ChannelPermissionEditor
              {...{ open, guildId: '1', channelId: '5', channelType: 0, hasPassword: false, onSaved() {} }}
            />
          </QueryClientProvider>,
        ),
      );
  });

  test('waits for an earlier save, which keeps what another manager has changed since', async () => {
    show(true);
    await settle();
    toggle('查看频道');
    overrides = [everybody];
    await press('保存');
    expect(sent).toMatchObject([{ deny: SEND_MESSAGES + VIEW_CHANNEL }]);
    show(false);
    show(true);
    const isLocked = () => document.querySelector<HTMLFieldSetElement>('fieldset[aria-label=查看频道]')?.disabled;
    expect(isLocked()).toBe(true);
    await answerWrite();
    expect(isLocked()).toBe(false);
  });

  test('takes a permission that is switched off from a role that another manager has just added', async () => {
    overrides = [everybody];
    show(true);
    await settle();
    toggle('发送消息');
    overrides = [everybody, { id: 2, target_type: 0, target_id: '甲', allow: SEND_MESSAGES + VIEW_CHANNEL }];
    await press('保存');
    const deletion = {};
    expect(sent).toEqual([deletion, { target_type: 0, target_id: '甲', allow: VIEW_CHANNEL, deny: 0 }]);
  });
});

describe('a manager with partial rights', () => {
  test.each([
    [['MANAGE_GUILD'], ['基本信息', '服务器成员', '服务器黑名单']],
    [['MANAGE_CHANNELS'], ['频道管理']],
    [['MANAGE_ROLES'], ['角色权限']],
    [['KICK_MEMBERS', 'BAN_MEMBERS'], []],
  ] as const)('with %j sees the tabs %j', async (permissions, tabs) => {
    await open([...permissions]);
    expect(textsOf('nav button')).toEqual(tabs);
  });

  test.each([
    [[], false, [], []],
    [['MANAGE_ROLES'], false, [], ['添加角色', '删除角色']],
    [['KICK_MEMBERS'], false, ['踢出服务器'], ['踢出成员']],
    [['BAN_MEMBERS'], false, [], []],
    [['KICK_MEMBERS', 'BAN_MEMBERS'], false, ['踢出服务器', '踢出并加入黑名单'], ['踢出成员', '加入黑名单']],
    [[], true, ['服务器主转让'], []],
  ] as const)('with %j (owner: %j) sees the actions %j and %j', async (permissions, isOwner, single, batch) => {
    await open(['MANAGE_GUILD', ...permissions], isOwner);
    await press('服务器成员');
    const mayGiveRoles = document.querySelector('[aria-label="为 七喜 添加角色"]') !== null;
    expect(mayGiveRoles).toBe(permissions.some((name) => name === 'MANAGE_ROLES'));
    await press('批量操作');
    expect(textsOf('[role=toolbar] button')).toEqual(batch);
    await press('管理 七喜');
    const more = [...document.querySelectorAll<HTMLElement>('[role=menuitem]')].find(
      (item) => item.textContent === '服务器成员管理',
    );
    act(() => more?.click());
    expect(textsOf('[role=menuitem]').filter((text) => text !== '服务器成员管理')).toEqual(single);
  });
});
