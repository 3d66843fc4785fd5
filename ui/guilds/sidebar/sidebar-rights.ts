import { hasPermission, Permissions } from '../../service/guild/guild-permissions.ts';

export type SidebarRights = ReturnType<typeof sidebarRights>;

/** The user's rights in the sidebar. Ownership alone grants only the quick actions. */
export function sidebarRights(myPermissions: number | undefined, isOwner: boolean) {
  const manageChannels = hasPermission(myPermissions, Permissions.MANAGE_CHANNELS);
  return {
    manageChannels,
    createChannels: hasPermission(myPermissions, Permissions.CREATE_CHANNELS),
    manageGuild: hasPermission(myPermissions, Permissions.MANAGE_GUILD),
    quickActions: isOwner || manageChannels,
    leave: !isOwner,
  };
}
