/** Guild permissions, one bit each. The service computes the effective permissions from roles and channels. */

const groups = {
  general: [
    [0, 'MANAGE_GUILD', '管理服务器', '修改服务器名称、图标等基本设置'],
    [1, 'MANAGE_CHANNELS', '管理频道', '创建、编辑、删除频道和分类'],
    [2, 'MANAGE_ROLES', '管理角色', '创建、编辑、删除角色及分配权限'],
    [3, 'KICK_MEMBERS', '踢出成员', '将成员从服务器中移除'],
    [4, 'BAN_MEMBERS', '封禁成员', '封禁成员使其无法重新加入'],
    [5, 'CREATE_CHANNELS', '创建频道', '在服务器中创建新的频道'],
    [11, 'VIEW_CHANNEL', '查看频道', '查看服务器中的频道列表'],
    [15, 'VIEW_AUDIT_LOG', '查看管理日志', '查看服务器的管理日志'],
    [16, 'CREATE_INVITE', '创建邀请', '创建邀请链接'],
    [17, 'MANAGE_INVITES', '管理邀请', '管理服务器邀请'],
    [18, 'MANAGE_EMOJIS', '管理自定义表情', '可以管理自定义表情'],
    [19, 'CHANGE_NICKNAME', '更改昵称', '可以更改自己的显示昵称'],
    [20, 'MANAGE_NICKNAMES', '修改他人昵称', '可以修改他人的昵称'],
  ],
  text: [
    [6, 'SEND_MESSAGES', '发送消息', '在文字频道中发送消息'],
    [7, 'MANAGE_MESSAGES', '管理消息', '删除他人消息、置顶消息等'],
    [12, 'READ_HISTORY', '读取历史', '查看频道的历史消息记录'],
    [21, 'ATTACH_FILES', '上传文件', '可以上传文件包括图片'],
    [
      22,
      'MENTION_EVERYONE',
      '提及全体成员',
      '可以使用@全体成员，@在线成员提及该频道中的所有成员，该权限可以绕开"允许任何人@提及此角色"限制',
    ],
    [23, 'ADD_REACTIONS', '添加回应', '可以对消息添加新的回应'],
  ],
  voice: [
    [8, 'CONNECT_VOICE', '连接语音', '加入语音频道'],
    [9, 'SPEAK', '说话', '在语音频道中发言'],
    [10, 'MUTE_MEMBERS', '静音成员', '将其他成员静音'],
    [13, 'SCREEN_SHARE', '屏幕分享', '可在频道中向别人分享自己的屏幕'],
    [14, 'START_RECORDING', '开启录音', '可在频道中开启录音'],
    [24, 'PLAY_BGM', '播放伴奏', '可以在语音频道播放音乐伴奏'],
    [25, 'MANAGE_VOICE_MEMBERS', '语音管理', '管理语音频道成员上麦，转移成员至其他频道或踢出频道'],
    [26, 'SERVER_DEAFEN', '服务器静音', '限制其他成员在服务器中的语音接收'],
    [27, 'SERVER_MUTE', '服务器闭麦', '限制其他成员在语音频道中发言和播放音乐伴奏'],
    [28, 'USE_VOICE_ACTIVITY', '使用自由麦', '限制成员在语音频道内只能使用按键说话'],
  ],
} as const;

/**
 * Both types are derived from the table, whose `as const` keeps the literals. A new row therefore
 * extends the names that `Permissions` accepts without a second list to maintain.
 */
type PermissionGroup = keyof typeof groups;
type PermissionName = (typeof groups)[PermissionGroup][number][1];

/**
 * One table row in object form, with its group and position added.
 */
interface PermissionDefinition {
  /**
   * The position of the bit, not its mask: `Permissions` holds `2 ** bit`, so bit 3 becomes 8.
   * Pass the mask, not this number, to `hasPermission` and `withPermission`.
   */
  bit: number;
  name: PermissionName;
  label: string;
  description: string;
  group: PermissionGroup;
  /** From 1, within its group. */
  sortOrder: number;
}

/** In the order in which they are shown. */
export const PERMISSION_DEFINITIONS: readonly PermissionDefinition[] = Object.entries(groups).flatMap(([group, rows]) =>
  rows.map(([bit, name, label, description], index) => ({
    bit,
    name,
    label,
    description,
    group: group as PermissionGroup,
    sortOrder: index + 1,
  })),
);

/** `hasPermission(guild.my_permissions, Permissions.MANAGE_ROLES)` */
export const Permissions = Object.fromEntries(
  PERMISSION_DEFINITIONS.map(({ name, bit }) => [name, 2 ** bit]),
) as Record<PermissionName, number>;

// These use arithmetic: the service may send more bits than the 32 that bitwise operators keep.

export const hasPermission = (held: number | null | undefined, permission: number): boolean =>
  Math.floor((held ?? 0) / permission) % 2 === 1;

/** The mask with one permission granted or revoked. */
export function withPermission(held: number, permission: number, granted: boolean): number {
  // Without this check the arithmetic would spill into other bits. Granting 1 to a mask of 1 would
  // give 2, which is `MANAGE_CHANNELS` instead of `MANAGE_GUILD`; revoking 1 from 2 would give 1,
  // the reverse mix-up.
  if (hasPermission(held, permission) === granted) return held;
  // The bit is now known to be clear before adding and set before subtracting, so no carry or
  // borrow touches its neighbours: 5 with 2 granted is 7, and 7 with 2 revoked is 5. This holds
  // only if `permission` is a single power of two.
  return granted ? held + permission : held - permission;
}
