import { describe, expect, test } from 'vitest';
import type { GuildRole } from '../../../service/guild/guild.ts';
import { createRoleEditor, isDirty, type RoleService } from './role-editor.ts';

/** A service with three roles; a request whose line is in `failing` fails once. */
function setUp() {
  let roles: GuildRole[] = ['a', 'b', 'c'].map((id, position) => ({ id, name: id, position, permissions: 2 ** 40 }));
  const sent: string[] = [];
  const failing = new Set<string>();
  const request = async (line: string, apply?: () => unknown) => {
    if (line !== 'list') sent.push(line);
    if (failing.delete(line)) throw new Error(line);
    apply?.();
  };
  const service: RoleService = {
    list: () => request('list').then(() => roles.toSorted((one, other) => one.position - other.position)),
    create: (role) =>
      request(`create ${role.name}`, () => roles.push({ ...role, id: `id-${role.name}`, position: roles.length })),
    update: (id, changes) =>
      request(`update ${id} ${JSON.stringify(changes)}`, () => {
        roles = roles.map((role) => (role.id === id ? { ...role, ...changes } : role));
      }),
    remove: (id) =>
      request(`remove ${id}`, () => {
        roles = roles.filter((role) => role.id !== id);
      }),
  };
  const editor = createRoleEditor(roles, service);
  const add = (name: string) => {
    editor.add();
    editor.edit(editor.get().selectedId ?? '', { name });
  };
  return {
    editor,
    service,
    sent,
    failing,
    add,
    names: () =>
      editor
        .get()
        .roles.map(({ name }) => name)
        .join(),
  };
}

describe('saving roles', () => {
  test('a new role that was dragged upwards keeps its place', async () => {
    const { editor, add, sent, names } = setUp();
    add('x');
    editor.move(3, 2);
    await editor.save();
    expect(sent).toEqual(['create x', 'update c {"position":3}', 'update id-x {"position":2}']);
    expect([names(), isDirty(editor.get()), editor.get().selectedId]).toEqual(['a,b,x,c', false, 'id-x']);
  });

  test.each(['remove c', 'update a {"hoist":true}', 'create y', 'list'])(
    'after a failed "%s" the next save sends only the rest',
    async (line) => {
      const { editor, add, sent, failing, names } = setUp();
      editor.remove('c');
      editor.edit('a', { hoist: true });
      add('x');
      add('y');
      failing.add(line);
      await expect(editor.save()).rejects.toThrow(line);
      expect([names(), isDirty(editor.get())]).toEqual(['a,b,x,y', true]);
      sent.length = 0;
      await editor.save();
      expect(sent.filter((one) => !one.includes('position'))).toEqual(line === 'list' ? [] : [line]);
      expect([names(), isDirty(editor.get())]).toEqual(['a,b,x,y', false]);
    },
  );

  test('a reset during a save is ignored, so that the next save doesn’t delete the created role', async () => {
    const { editor, add, sent, names } = setUp();
    add('x');
    const saved = editor.save();
    editor.reset();
    await saved;
    await editor.save();
    expect([sent, names(), isDirty(editor.get())]).toEqual([['create x'], 'a,b,c,x', false]);
  });

  test('a role is created once, and no edit is lost, although the list comes back empty, and then an old one', async () => {
    const { editor, service, add, sent, names } = setUp();
    editor.edit('a', { name: 'typed' });
    editor.receive([]);
    add('x');
    const { list } = service;
    const old = await list();
    service.list = async () => [];
    await expect(editor.save()).rejects.toThrow('角色列表加载失败');
    service.list = list;
    editor.receive(old);
    await editor.save();
    expect([sent, names()]).toEqual([['update a {"name":"typed"}', 'create x'], 'typed,b,c,x']);
  });

  test.each([
    ['add x', 'c,b,a,x', ['create x']],
    ['add x and drag it to the top', 'x,c,b,a', undefined],
    ['remove a', 'c,b', ['remove a']],
  ])('to "%s" keeps the order that another manager has chosen', async (action, order, requests) => {
    const { editor, service, add, sent, names } = setUp();
    if (action === 'remove a') editor.remove('a');
    else add('x');
    if (action.includes('drag')) editor.move(3, 0);
    for (const [position, id] of ['c', 'b', 'a'].entries()) await service.update(id, { position });
    sent.length = 0;
    editor.receive(await service.list());
    await editor.save();
    expect(names()).toBe(order);
    if (requests) expect(sent).toEqual(requests);
  });

  test('new roles are recognised although the service changes them and lists them in another order', async () => {
    const { editor, service, add } = setUp();
    const { create, list } = service;
    service.create = (role) => create({ ...role, name: role.name.trim(), permissions: 0 });
    service.list = async () => (await list()).toReversed();
    add('x ');
    add('y');
    await editor.save();
    expect([editor.get().roles.length, editor.get().selectedId]).toEqual([5, 'id-y']);
  });

  test('edits survive a save in progress and a change made by another user', async () => {
    const { editor, service, names } = setUp();
    editor.edit('a', { name: 'first' });
    const saved = editor.save();
    editor.edit('b', { name: 'typed' });
    await saved;
    await service.update('c', { name: 'other' });
    editor.receive(await service.list());
    expect(names()).toBe('first,typed,other');
    editor.reset();
    expect(names()).toBe('first,b,other');
  });
});
