/*
 * Lists the settings tabs with their labels and icons, in the order in which the navigation shows
 * them, with separators that set off the groups. `type` tells the two kinds of entry apart.
 */
import type { ComponentType } from 'react';
import type { IconProps } from '../kit/display/icon.tsx';
import {
  BellIcon,
  ClockIcon,
  GamepadIcon,
  HeadphonesIcon,
  LockIcon,
  MicIcon,
  MonitorIcon,
  PictureInPictureIcon,
  ShieldIcon,
  UserIcon,
} from '../kit/display/icons.ts';

/**
 * A new key also needs an entry in `SETTINGS_TABS` and a branch in `CurrentTab`: without the entry
 * that component renders nothing, without the branch an empty page.
 */
export type SettingsTabKey =
  'profile' | 'account' | 'privacy' | 'games' | 'voice' | 'overlay' | 'notifications' | 'changelog' | 'system' | 'help';

/**
 * A separator's `key` can be any string and serves as its React key.
 */
type SettingsTabEntry =
  | { type: 'tab'; key: SettingsTabKey; label: string; Icon: ComponentType<IconProps> }
  | { type: 'separator'; key: string };

export const SETTINGS_TABS: readonly SettingsTabEntry[] = [
  { type: 'tab', key: 'profile', label: '个人资料', Icon: UserIcon },
  { type: 'tab', key: 'account', label: '账号设置', Icon: ShieldIcon },
  { type: 'tab', key: 'privacy', label: '隐私设置', Icon: LockIcon },
  { type: 'tab', key: 'games', label: '游戏管理', Icon: GamepadIcon },
  { type: 'separator', key: 'after-account' },
  { type: 'tab', key: 'voice', label: '语音设置', Icon: MicIcon },
  { type: 'tab', key: 'overlay', label: '屏幕覆盖', Icon: PictureInPictureIcon },
  { type: 'tab', key: 'notifications', label: '通知设置', Icon: BellIcon },
  { type: 'tab', key: 'changelog', label: '更新记录', Icon: ClockIcon },
  { type: 'tab', key: 'system', label: '系统设置', Icon: MonitorIcon },
  { type: 'tab', key: 'help', label: '帮助反馈', Icon: HeadphonesIcon },
  { type: 'separator', key: 'after-client' },
];
