/** The working copy of a guild's roles, and the save that writes its differences. */
import { asNumber, textOf } from '../../../kit/record.ts';
import { createStore } from '../../../kit/store.ts';
import { type GuildRole, MEMBER_ROLE_COLORS } from '../../../service/guild/guild.ts';
import { hasPermission, Permissions, withPermission } from '../../../service/guild/guild-permissions.ts';

export const ROLE_LIMIT = 100;
/** The role with this name can't be renamed, deleted, dragged or assigned here. */
export const ADMIN_ROLE = '管理员';

const ROLE_COLORS = [...MEMBER_ROLE_COLORS, '#5b9dff', '#b98aff', '#ff7eb6', '#f5c542'];
export const roleColorAt = (index: number) => ROLE_COLORS[index % ROLE_COLORS.length] as string;

/** An ordinary member's permissions, without any moderation rights. */
const DEFAULT_ROLE_PERMISSIONS = (
  [
    'VIEW_CHANNEL',
    'CREATE_INVITE',
    'CHANGE_NICKNAME',
    'SEND_MESSAGES',
    'READ_HISTORY',
    'ATTACH_FILES',
    'ADD_REACTIONS',
    'CONNECT_VOICE',
    'SPEAK',
    'SCREEN_SHARE',
    'PLAY_BGM',
    'USE_VOICE_ACTIVITY',
  ] as const
).reduce((mask, name) => mask + Permissions[name], 0);

export type Role = Required<Omit<GuildRole, 'is_default'>>;
export type RoleChanges = Partial<Pick<Role, 'name' | 'color' | 'permissions' | 'position' | 'hoist'>>;

export interface RoleService {
  list(): Promise<GuildRole[]>;
  create(role: Omit<Role, 'id' | 'position'>): Promise<unknown>;
  update(id: string, changes: RoleChanges): Promise<unknown>;
  remove(id: string): Promise<unknown>;
}

interface RoleEditorState {
  /** The last known roles on the service. */
  stored: Role[];
  roles: Role[];
  selectedId?: string;
}

const byId = (roles: Role[], id: string | undefined) => roles.find((role) => role.id === id);

const readRoles = (answer: GuildRole[]): Role[] =>
  answer
    .filter((role) => !role.is_default)
    .map((role) => ({
      id: textOf(role.id),
      name: textOf(role.name),
      color: textOf(role.color),
      description: textOf(role.description),
      position: asNumber(role.position) ?? 0,
      permissions: asNumber(role.permissions) ?? 0,
      mentionable: Boolean(role.mentionable),
      hoist: Boolean(role.hoist),
    }));

function changesOf(role: Role, before: Role, position = before.position): RoleChanges {
  const { name, color, permissions, hoist } = role;
  const fields = Object.entries({ name, color, permissions, position, hoist });
  return Object.fromEntries(fields.filter(([field, value]) => value !== before[field as keyof Role]));
}
const isEmpty = (changes: RoleChanges) => Object.keys(changes).length === 0;

export const isDirty = ({ stored, roles }: RoleEditorState): boolean =>
  roles.length !== stored.length ||
  roles.some((role, index) => {
    const before = byId(stored, role.id);
    return !before || !isEmpty(changesOf(role, before, index));
  });

export const selectedRole = ({ roles, selectedId }: RoleEditorState) => byId(roles, selectedId) ?? roles[0];

/** Switches what the user switched, and leaves the permissions that another manager has switched since. */
const mergePermissions = (latest: number, edited: number, before: number): number =>
  Object.values(Permissions)
    .filter((one) => hasPermission(edited, one) !== hasPermission(before, one))
    .reduce((mask, one) => withPermission(mask, one, hasPermission(edited, one)), latest);

/** Reapplies the working copy's edits to the service's latest list. */
function rebase({ stored, roles }: RoleEditorState, latest: Role[]): Role[] {
  const edited = roles.flatMap((role) => {
    const [before, now] = [byId(stored, role.id), byId(latest, role.id)];
    if (!before) return [role];
    if (!now) return [];
    const permissions = mergePermissions(now.permissions, role.permissions, before.permissions);
    return [{ ...now, ...changesOf(role, before), permissions }];
  });
  const added = latest.filter(({ id }) => !byId(stored, id));
  const all = [...edited, ...added];
  const [before, after] = [stored.filter(({ id }) => byId(roles, id)), roles.filter(({ id }) => byId(stored, id))];
  if (after.some(({ id }, index) => id !== before[index]?.id)) return all;
  // The user has dragged none of the stored roles, so these take the latest order, around the new ones.
  const ordered = latest.flatMap(({ id }) => byId(all, id) ?? []);
  return all.map((role) => (byId(latest, role.id) && ordered.shift()) ?? role);
}

export type RoleEditor = ReturnType<typeof createRoleEditor>;

export function createRoleEditor(answer: GuildRole[], service: RoleService) {
  const first = readRoles(answer);
  const store = createStore<RoleEditorState>({ stored: first, roles: first });
  const set = (changes: Partial<RoleEditorState>) => store.set((state) => ({ ...state, ...changes }));
  let added = 0;
  let saving = false;
  /** New roles as sent, kept until a fetched list confirms them. A failed request may still have created its role. */
  let posted: { role: Role; accepted: boolean }[] = [];

  /** Gives a new role the id that it has on the service. */
  function adopt(created: Role, id: string): void {
    const { stored, roles, selectedId } = store.get();
    posted = posted.filter(({ role }) => role !== created);
    set({
      stored: [...stored, { ...created, id }],
      roles: roles.map((role) => (role.id === created.id ? { ...role, id } : role)),
      selectedId: selectedId === created.id ? id : selectedId,
    });
  }

  /** Finds the posted roles in the latest list, and returns the ids that they have there. */
  function adoptCreated(latest: Role[]): string[] {
    const created: string[] = [];
    const match = (isAlike: (sent: Role, found: Role, accepted: boolean) => boolean) => {
      for (const { role, accepted } of posted) {
        const found = latest.find((one) => !byId(store.get().stored, one.id) && isAlike(role, one, accepted));
        if (!found) continue;
        adopt(role, found.id);
        created.push(found.id);
      }
    };
    match((sent, found) => isEmpty(changesOf(sent, found)));
    // The service may have changed what it accepted.
    match((sent, found, accepted) => accepted && sent.name === found.name);
    match((_sent, _found, accepted) => accepted);
    return created;
  }

  function take(list: GuildRole[]): string[] {
    const latest = readRoles(list);
    const created = adoptCreated(latest);
    set({ stored: latest, roles: rebase(store.get(), latest) });
    return created;
  }

  /** Rejects an empty list: every guild has a default role, and the others would count as deleted. */
  async function reread(): Promise<string[]> {
    const list = await service.list();
    if (list.length === 0) throw new Error('角色列表加载失败');
    const created = take(list);
    // Only now: a list that the editor receives may be older than the requests.
    posted = [];
    return created;
  }

  async function update(role: Role, changes: RoleChanges): Promise<void> {
    if (isEmpty(changes)) return;
    await service.update(role.id, changes);
    set({ stored: store.get().stored.map((one) => (one.id === role.id ? { ...one, ...changes } : one)) });
  }

  async function remove({ id }: Role): Promise<void> {
    await service.remove(id);
    set({ stored: store.get().stored.filter((one) => one.id !== id) });
  }

  async function create(role: Role): Promise<void> {
    const post = { role, accepted: false };
    posted.push(post);
    const { name, color, description, permissions, mentionable, hoist } = role;
    await service.create({ name, color, description, permissions, mentionable, hoist });
    post.accepted = true;
  }

  async function write(): Promise<void> {
    // Refetch first, or this save would duplicate the roles that an earlier save created.
    if (posted.length > 0) await reread();
    const { stored, roles } = store.get();
    const outcomes = await Promise.allSettled([
      ...stored.filter(({ id }) => !byId(roles, id)).map(remove),
      ...roles.map((role, index) => {
        const before = byId(stored, role.id);
        return before ? update(role, changesOf(role, before, index)) : create(role);
      }),
    ]);
    try {
      const created = await reread();
      // The service chooses a new role's position.
      const moves = store
        .get()
        .roles.flatMap((role, position) =>
          created.includes(role.id) && role.position !== position ? [update(role, { position })] : [],
        );
      outcomes.push(...(await Promise.allSettled(moves)));
      if (moves.length > 0) await reread();
    } catch (reason) {
      if (posted.length > 0) outcomes.push({ status: 'rejected', reason });
    }
    for (const outcome of outcomes) if (outcome.status === 'rejected') throw outcome.reason;
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    select: (selectedId: string) => set({ selectedId }),
    /** Ignored during a save: a role that is being created would be missing, and the next save would delete it. */
    reset: () => void (saving || set({ roles: store.get().stored, selectedId: undefined })),
    remove: (id: string) => set({ roles: store.get().roles.filter((role) => role.id !== id) }),
    edit: (id: string, changes: RoleChanges) =>
      set({ roles: store.get().roles.map((role) => (role.id === id ? { ...role, ...changes } : role)) }),

    /** Accepts a refetched list, unless it is empty; ignored during a save, which fetches its own. */
    receive: (list: GuildRole[]) => void (saving || list.length === 0 || take(list)),

    move(from: number, to: number): void {
      const { roles } = store.get();
      set({ roles: roles.toSpliced(from, 1).toSpliced(to, 0, ...roles.slice(from, from + 1)) });
    },

    add(): void {
      const { roles } = store.get();
      const position = roles.length;
      if (position >= ROLE_LIMIT) return;
      const id = `__new_${++added}`;
      const role = {
        id,
        name: '新角色',
        color: roleColorAt(position),
        description: '',
        position,
        permissions: DEFAULT_ROLE_PERMISSIONS,
        mentionable: false,
        hoist: false,
      };
      set({ roles: [...roles, role], selectedId: id });
    },

    /** After a failure the working copy holds just the edits that are still to be sent. */
    async save(): Promise<void> {
      saving = true;
      await write().finally(() => {
        saving = false;
      });
    },
  };
}
